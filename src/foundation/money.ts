/** An amount or count as the server sends it: a number or a decimal text, or nothing yet. */
export type Amount = number | string | null | undefined

/** Shown in place of an amount that is missing or not a number. */
export const noAmount = '--'

/** An amount or figure as a number; 0 when it is missing or not a number. */
export const orZero = (value: unknown) => Number(value) || 0

/** Like `orZero`, and never negative. */
export const countOf = (value: unknown) => Math.max(0, orZero(value))

/** In arithmetic, null counts as 0 (like an empty string), while undefined makes the result unknown. */
const textOf = (amount: Amount) => (amount === null ? '' : String(amount).trim())

const decimalsOf = (text: string) => /\.(\d+)/.exec(text)?.[1]!.length ?? 0

/**
 * Writes a number with a fixed count of decimals, rounded half away from zero on its decimal text: the binary
 * value of 1.005 lies below it, yet a customer who reads 1.005 expects 1.01.
 */
export function formatFixed(value: number, decimals = 0) {
  const [, sign, whole, fraction = ''] = /^(-?)(\d+)(?:\.(\d+))?$/.exec(String(value)) ?? []
  if (!whole) return Number.isFinite(value) ? String(value) : noAmount
  const kept = BigInt(whole + fraction.slice(0, decimals).padEnd(decimals, '0'))
  const digits = String(fraction.charAt(decimals) >= '5' ? kept + 1n : kept).padStart(decimals + 1, '0')
  const point = digits.length - decimals
  return sign + digits.slice(0, point) + (decimals ? `.${digits.slice(point)}` : '')
}

/** Two decimals; "--" for a missing amount. */
export const fixed = (amount: Amount) => formatFixed(parseFloat(textOf(amount)), 2)

export const onefixed = (value: Amount) => formatFixed(parseFloat(textOf(value)), 1)

function combine(sign: 1 | -1, [first, ...others]: Amount[]) {
  let result = textOf(first)
  for (const [position, other] of others.entries()) {
    // The first two operands are required; further ones are optional.
    if (other === undefined && position > 0) continue
    const text = textOf(other)
    const decimals = Math.max(decimalsOf(result), decimalsOf(text))
    const scale = 10 ** decimals
    result = formatFixed((Number(result) * scale + sign * Number(text) * scale) / scale, decimals)
  }
  return formatFixed(Number(result), 2)
}

/** The sum of all amounts, with two decimals. */
export const numadd = (a: Amount, b: Amount, ...more: Amount[]) => combine(1, [a, b, ...more])

/** The first amount less all others, with two decimals. */
export const numsub = (a: Amount, b: Amount, ...more: Amount[]) => combine(-1, [a, b, ...more])

/** A sum in whole fen, rounded down: what is paid out must never be more than there is. */
export function sumDown(...amounts: number[]) {
  const millionths = amounts.reduce((sum, amount) => sum + Math.round(amount * 1e6), 0)
  return Math.floor(millionths / 1e4) / 100
}

/** The exact product, neither rounded nor formatted. */
export function mul(a: Amount, b: Amount) {
  const texts = [textOf(a), textOf(b)] as const
  const [x, y] = texts.map((text) => Number(text.replace('.', ''))) as [number, number]
  return (x * y) / 10 ** (decimalsOf(texts[0]) + decimalsOf(texts[1]))
}

/** Two decimals and a comma between thousands; 0.00 for anything that is not a number. */
export const changeNum = (amount: Amount) =>
  formatFixed(Number(textOf(amount)) || 0, 2).replace(/\B(?=(\d{3})+\.)/g, ',')

/** Points and beans: without zeros at the end. */
export function formatPoints(points: Amount) {
  const text = textOf(points ?? '')
  if (!text || text === 'NaN' || text === noAmount) return '0'
  return text.includes('.') ? text.replace(/0+$/, '').replace(/\.$/, '') : text
}

/** Short form of a large count: 1.5w, 1.0k. */
export function getFixed(count: Amount): Amount {
  const value = Number(count)
  if (value > 9999) return `${formatFixed(value / 10000, 1)}w`
  if (value > 999) return `${formatFixed(value / 1000, 1)}k`
  return count ?? 0
}

const lowestRent = '2.00'

/**
 * The price of one loan as book cards show it ("/次"), for 30 days or for one, never below 2.00. With the rent
 * alone it is the undiscounted price; without a rent it is unknown.
 */
export function calculateRent(
  rent: Amount,
  discount?: Amount,
  memberFactor?: Amount,
  mode?: Amount,
  fixedValue?: Amount,
  useFixed = false,
) {
  let price: string
  if (useFixed) {
    price = textOf(fixedValue)
    if (decimalsOf(price) < 2) price = fixed(price)
  } else {
    const days = Number(mode ?? 30)
    if (days !== 30 && days !== 1) return ''
    if (Number.isNaN(parseFloat(textOf(rent)))) return noAmount
    const discounted = Math.round(mul(mul(rent, 100), mul(discount ?? 1, 100)) / 100)
    const fen = days === 30 ? Math.round(mul(discounted, mul(memberFactor ?? 1, 10))) : discounted
    price = formatFixed(fen / 100, 2)
  }
  return Number(price) >= 2 ? price : lowestRent
}
