import type { DateText } from '@/foundation/format/dates'
import { numsub, orZero, type Amount } from '@/foundation/money'
import { get, getData, success, type Rows } from '@/foundation/request'
import type { Code } from '@/foundation/status/orderStates'

export * from './depositCodes'

interface DepositAccount {
  deposit: number
  /** The part that open loans hold. */
  depositFrozen: number
}

/** One movement of the deposit. */
export interface DepositRecord {
  id: string
  createTime?: DateText
  amount?: Amount
  /** See `depositTypes`. */
  financeType?: Code
  /** 1 WeChat, 2 Alipay, 3 balance; a refund goes back the same way. */
  payType?: Code
  /** See `depositStatus`. */
  status?: Code
  depositRemaining?: Amount
  /** The loan of a compensation. */
  orderId?: string | null
}

const kinds = [
  { name: '交押金', icon: 'i-tabler-shield-check', outgoing: false },
  { name: '退押金', icon: 'i-tabler-arrow-back-up', outgoing: true },
  { name: '赔偿', icon: 'i-tabler-book-off', outgoing: true },
]

export const depositKind = ({ financeType }: Pick<DepositRecord, 'financeType'>) =>
  kinds[Number(financeType) - 1] ?? { name: '', icon: 'i-tabler-receipt', outgoing: false }

export const freeDeposit = ({ deposit, depositFrozen }: DepositAccount) => numsub(deposit, depositFrozen)

/** Nothing when it could not be read. */
export async function readDeposit(): Promise<DepositAccount | undefined> {
  const reply = await get<Record<keyof DepositAccount, Amount>>('/client/deposit/queryFinance')
  if (success(reply))
    return { deposit: orZero(reply.data?.deposit), depositFrozen: orZero(reply.data?.depositFrozen) }
}

export const queryDeposit = (fields: { pageNum: number; pageSize: number; status?: 'zx' }) =>
  getData<Rows<DepositRecord>>('/client/deposit/queryDeposit', fields)
