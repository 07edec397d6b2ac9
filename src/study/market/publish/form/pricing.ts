import { fixed, mul, numsub, type Amount } from '@/foundation/money'
import type { Sparse } from '@/foundation/records/sparse'
import { canshu, readTable } from '@/foundation/request/parameters'
import type { FinenessDiscount } from '@/foundation/store'
import { conditionAt } from './conditions'

export interface Pricing {
  /** A fraction of the price. */
  pbBaseServiceFeeRate: number
  /** In tenths: 10 charges the whole fee, 0 nothing. */
  pbBaseServiceFeeDiscount: number
  secondHandDiscounts: Sparse<FinenessDiscount>[]
}

const within = (value: unknown, most: number) =>
  String(value ?? '').trim() && Number(value) >= 0 && Number(value) <= most ? Number(value) : undefined

/** The server's parameters; what is missing or out of range keeps its default. */
export function pricingOf(values?: Record<string, unknown> | null): Pricing {
  const table = values?.shbBookCategoryFinenessDisCount
  return {
    pbBaseServiceFeeRate: within(values?.pbBaseServiceFeeRate, 1) ?? 0.006,
    pbBaseServiceFeeDiscount: within(values?.pbBaseServiceFeeDiscount, 10) ?? 0,
    secondHandDiscounts: readTable(Array.isArray(table) ? JSON.stringify(table) : String(table)) ?? [],
  }
}

const feeParameters = 'pbBaseServiceFeeRate,pbBaseServiceFeeDiscount'

export const loadBaseServiceFeeRate = async () => pricingOf((await canshu(feeParameters)).data)

export const loadSecondHandPricing = async () =>
  pricingOf((await canshu(`shbBookCategoryFinenessDisCount,${feeParameters}`)).data)

/** An amount at a discount in tenths: 8 gives 80 %. */
export const discounted = (amount: Amount, tenths: Amount) => fixed(mul(amount, mul(tenths, 0.1)))

/** What the price sheet says about the service fee; nothing of it is sent. */
export function feePreview(priceDraft: string, pricing: Pricing) {
  const { pbBaseServiceFeeRate: rate, pbBaseServiceFeeDiscount: discount } = pricing
  const price = Number(priceDraft) || 0
  const originalServiceFee = fixed(mul(price, rate))
  const serviceFee = discounted(mul(price, rate), discount)
  return {
    percent: Number(fixed(mul(rate, 100))),
    fee: price <= 0 ? '0' : Number(serviceFee) ? `-¥${serviceFee}` : '暂不收取',
    struck: discount < 10 && Number(originalServiceFee) > 0 ? `-¥${originalServiceFee}` : '',
    incomePrice: fixed(Math.max(0, Number(numsub(price, serviceFee)))),
  }
}

const otherNames: Record<string, string> = { 略旧: '合格', 过旧: '过旧过脏' }

/** The factor of a condition on a book's second-hand price; 0 when the table has none. */
export function conditionDiscount(conditionIndex: number, table: Pricing['secondHandDiscounts']) {
  const { name } = conditionAt(conditionIndex)
  const named = table.find((row) => row.name && [name, otherNames[name]].includes(row.name))
  // The table's fourth row may be that of sealed new books, so the worst condition takes the smallest factor.
  const [smallest] = [...table].sort((one, other) => Number(one.disCount ?? 1) - Number(other.disCount ?? 1))
  const row = named ?? (name === '过旧' ? smallest : table[conditionIndex])
  return Math.max(0, Number(row?.disCount) || 0)
}

/** A field after a key of the keypad. */
export function inputPriceKey(text: string, key: string, keepsLeadingZero = false) {
  if (/\.\d{2}/.test(text) || text.replace('.', '').length >= 7) return text
  if (key === '.') return text.includes('.') ? text : `${text || '0'}.`
  return text === '0' && !keepsLeadingZero ? key : text + key
}

/** "12" or "12.50"; empty when it is no price. */
export const confirmedPrice = (priceDraft: string) =>
  Number(priceDraft) ? fixed(priceDraft).replace(/\.00$/, '') : ''
