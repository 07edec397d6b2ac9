/** How a sold order's income stands on its way into the seller's balance. */
export const settlementStatus = { waiting: 1, suspended: 2 } as const
