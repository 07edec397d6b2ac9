import { fixed, noAmount, type Amount } from '@/foundation/money'

/** "-" before what leaves, "+" before what arrives, and nothing before an income of 0 or less. */
export function signedAmount(amount: Amount, outgoing: boolean, format: (amount: Amount) => string = fixed) {
  const text = format(amount)
  if (text === noAmount || text.startsWith('-')) return text
  return (outgoing ? '-' : Number(amount) > 0 ? '+' : '') + text
}

export const movementStatus = { done: 1, processing: 4 } as const

export const isProcessing = ({ status }: { status?: number | string | null }) =>
  Number(status) === movementStatus.processing
