/** Pictures that pages ask for by name, whatever folder they look in; one can have several names. */
export type Drawings = [names: string, draw: () => string][]

export const drawings = (list: Drawings): Drawings => list
