/** Plays above the home tab before its banners; none where it is not set. */
export const introVideo: string = import.meta.env.VITE_INTRO_VIDEO ?? ''
