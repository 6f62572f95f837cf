/** The server answers amounts, ids and switches as numbers or as texts. */
export type Loose = number | string
