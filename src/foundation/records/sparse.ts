/** A record as the server really sends it: any field may be null or missing. */
export type Sparse<T> = { [Name in keyof T]?: T[Name] | null }
