/** The same record anew, without what JSON doesn't know: changing it leaves the first alone. */
export const copyOf = <T>(value: T): T => JSON.parse(JSON.stringify(value)) as T
