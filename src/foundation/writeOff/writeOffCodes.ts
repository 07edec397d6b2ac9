/** The orders that a keeper's scan settles, as `orderType` names them. Those of the points mall have codes of their own. */
export const writeOffKinds = { loan: 1, usedBook: 2, retrieval: 3 } as const

/** What a scanned order's `orderFetchType` says: the books go out, or they come back. */
export const writeOffSteps = { pickUp: 1, return: 2 } as const
