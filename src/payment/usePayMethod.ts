import { computed, reactive } from 'vue'
import { latest } from '@/foundation/async/latest'
import { numadd, type Amount } from '@/foundation/money'
import { spendable, type UserFinance } from '@/foundation/records/finance'
import { getQueryDiscount } from '@/foundation/request/parameters'
import { get, success } from '@/foundation/request'
import { getStorage } from '@/phone/storage'
import { positive } from './feeCalculateDetail'

/** The user's account with balance and beans; nothing when it could not be read. */
export async function fetchUserShareBean(path = '/client/userFinance/query') {
  const reply = await get<UserFinance>(path)
  return success(reply) ? (reply.data ?? undefined) : undefined
}

interface Amounts {
  /** What is paid by the first method row, and the deposit, which has a row of its own. */
  fee: () => Amount
  deposit?: () => Amount
}

/**
 * How an amount is paid: row 0 from the balance, when that suffices, else row 1 through WeChat. What the reader
 * picks holds as long as the balance allows it.
 */
export function usePayMethod({ fee, deposit = () => 0 }: Amounts) {
  const account = reactive({ yedata: 0, known: false, overdraft: 0, shareBean: 0 })
  const picked = reactive<Record<string, number | undefined>>({})
  const newest = latest()

  const enough = (amount: Amount) =>
    !account.known ||
    !positive(amount) ||
    Number(numadd(account.yedata, account.overdraft)) >= positive(amount)
  const rowOf = (amount: Amount, pick = 0) => (enough(amount) ? pick : 1)
  const all = () => numadd(positive(fee()), positive(deposit()))

  /** A freight is paid by the organisation in whose name a user shares, and may overdraw the account. */
  async function read(freight = false) {
    const organized = freight && getStorage('organizeId')
    const answers = await newest(
      Promise.all([
        fetchUserShareBean(organized ? '/client/userOrganizeFinance/query' : undefined),
        freight ? getQueryDiscount('shUserRemainingOverdraftQuota') : undefined,
      ]),
    )
    const [finance, parameters] = answers ?? []
    if (!finance) return
    const { shareBean } = finance
    account.yedata = Number(spendable(finance))
    account.overdraft = positive(parameters?.shUserRemainingOverdraftQuota)
    if (shareBean != null) account.shareBean = positive(shareBean)
    account.known = true
  }

  return {
    account,
    read,
    /** The rows of fee and deposit, under the names by which the sheet's frame takes them. */
    rows: reactive({
      yedata: computed(() => account.yedata),
      canselect: computed(() => enough(fee())),
      typeId: computed(() => rowOf(fee(), picked.jy)),
      canselec2: computed(() => enough(all())),
      /** -1 without a deposit */
      typeI2: computed(() => (positive(deposit()) ? rowOf(all(), picked.yj) : -1)),
    }),
    choose: (panel: string, row: number) => void (picked[panel] = row),
    forget: () => void Object.assign(picked, { jy: undefined, yj: undefined }),
  }
}

export type PayMethodChoice = ReturnType<typeof usePayMethod>
