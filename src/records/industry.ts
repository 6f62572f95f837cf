/** A branch of trade; those of the first level hold those of the second. */
export interface Industry {
  id: number
  name: string
  children?: Industry[]
}
