/** Keepers see more states of a copy than readers. `held` by a purchase; its owner has yet to fetch it: `toFetch`. */
export const keeperCopyStatus = { onShelf: 1, held: 2, lent: 3, sold: 10, toFetch: 11 } as const
