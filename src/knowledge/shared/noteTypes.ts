export const noteTypes = { reading: 1, creation: 2, pictures: 3, excerpt: 4 } as const

export type NoteType = (typeof noteTypes)[keyof typeof noteTypes]
