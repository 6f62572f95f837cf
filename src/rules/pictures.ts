/** The smaller sizes in which the server also has each picture. */
export type PictureSize = 'w160' | 'w200' | 'w210' | 'w375' | 'w750-auto'

/** The address of a picture in that size. */
export const sized = (picture: string, size?: PictureSize): string =>
  picture && size ? `${picture}?x-oss-process=style/${size}` : picture
