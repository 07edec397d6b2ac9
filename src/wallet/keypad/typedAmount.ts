/** What the amount field makes of a typed or pasted text. */
export function cleanAmount(typed: string) {
  if (/[^\d.]/.test(typed)) return ''
  const text = typed.replace(/^\./, '0.').replace(/^0(\d)$/, '$1')
  const point = text.indexOf('.')
  return point >= 0 && text.slice(point).replaceAll('.', '').length > 2 ? text.slice(0, point + 3) : text
}

/** Why an amount can't be paid out, or nothing. */
export function amountFault(text: string, allMoney: number) {
  if (!/^\d+(\.\d{0,2})?$/.test(text)) return '提现金额不合法'
  const amount = Number(text)
  if (amount > allMoney) return '超出可提现余额'
  if (amount < 1 || amount > 200) return '提现金额需在1-200元之间'
}
