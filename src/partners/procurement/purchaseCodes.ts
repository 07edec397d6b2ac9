/** What is to be bought: the books of the buyer's own list, those of one of ours, or any. */
export const purchaseKinds = { ownList: '1', recommendedList: '2', anyBooks: '3' } as const

export const purchaseStatus = { toConfirm: 1, underway: 2, done: 3, cancelled: 4 } as const

export const isPurchaseIn = (
  order: { status?: string | number | null } | undefined,
  name: keyof typeof purchaseStatus,
) => Number(order?.status) === purchaseStatus[name]
