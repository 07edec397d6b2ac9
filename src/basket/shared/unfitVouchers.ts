type Voucher = 'selectquan' | 'select2quan' | 'selectka'

/**
 * The chosen vouchers that a refused price speaks of: `selectquan` a coupon for the books, `select2quan` one for the
 * freight, `selectka` reading cards. Of two coupons that it doesn't tell apart, the books' one goes first. A book's
 * title is no reason: 《卡拉马佐夫兄弟》 speaks of no card.
 */
export function unfitVouchers<Key extends Voucher>(
  chosen: Partial<Record<Key, unknown>>,
  refusal = '',
): Key[] {
  const reason = refusal.replace(/《[^》]*》/g, '')
  const { selectquan } = chosen as Partial<Record<Voucher, unknown>>
  const coupon = selectquan && !reason.includes('运费') ? 'selectquan' : 'select2quan'
  const named = [reason.includes('券') && coupon, reason.includes('卡') && 'selectka']
  return (Object.keys(chosen) as Key[]).filter((key) => chosen[key] && named.includes(key))
}
