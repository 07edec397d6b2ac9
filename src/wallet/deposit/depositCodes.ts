export const depositTypes = { paid: 1, refunded: 2, compensation: 3 } as const

/** How far the refund of a payment is. */
export const depositStatus = { refundable: 0, refunding: 1, refunded: 2 } as const
