/** What the server sends: a chunk of the answer, its end, or what takes the place of all that is shown. */
export const frameTypes = { chunk: 2, end: 4, replacement: 5 } as const
