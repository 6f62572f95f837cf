/** How a film of the platform is played. */
export interface FilmInfo {
  /** The film's id, by which other records name it. */
  codeId?: string
  playUrl: string
  coverURL?: string
}
