import { emitAppEvent, onAppEvent } from '@/kit/appEvents'

/** The stored user has just been written by a sign-in. */
type SharedEvent = 'profile.userInfo.update'

/** Hears an event until the returned function is called. */
export const on = (event: SharedEvent, handler: () => void): (() => void) =>
  onAppEvent(event, handler)

export const fire = (event: SharedEvent): void => emitAppEvent(event)
