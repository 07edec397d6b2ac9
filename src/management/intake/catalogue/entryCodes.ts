/** A title that is `toCorrect` goes through the catalogue form before a copy of it is graded. */
export const origins = { checked: '1', toCorrect: '2' } as const

/** `set`: its volumes share one ISBN. */
export const seriesTypes = { single: '1', set: '2' } as const

/** Whether the photo of the cover is good enough. */
export const coverPhotos = { good: '1', toRetake: '2' } as const

export const entryStatus = { complete: '1', withoutCover: '3' } as const
