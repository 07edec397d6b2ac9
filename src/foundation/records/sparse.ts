/** A record as the server really sends it: any field may be null or missing. */
export type Sparse<T> = { [Name in keyof T]?: T[Name] | null }

/** Neither missing, null nor empty; 0 counts as set. */
export const isSet = <T>(value: T): value is NonNullable<T> => (value ?? '') !== ''
