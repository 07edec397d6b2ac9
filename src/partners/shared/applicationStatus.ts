/** An approved application is the shop's record: `unopened` has no page yet, `approved` is among its owner's shops. */
export const applicationStatus = { unopened: 0, inService: 1, approved: 2, waiting: 3, rejected: 4 } as const
