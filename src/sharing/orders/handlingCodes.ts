/** What a handling record says of a book: where it comes from, what becomes of it, and how far that is. */
export const itemSources = { rejected: 1, offShelf: 2, personalDonation: 3, groupDonation: 4 } as const
export const dealTypes = { donate: 1, recycle: 2, fetch: 3, shipBack: 4, offShelf: 5 } as const
export const dealStates = { decided: 1, done: 2, waiting: 3, shipped: 4 } as const
