import { reactive, ref, shallowRef } from 'vue'
import { recordStep } from '@/foundation/async/recordStep'
import { useAction } from '@/foundation/async/useAction'
import type { Amount } from '@/foundation/money'
import { isSet, type Sparse } from '@/foundation/records/sparse'
import { getData, type Rows } from '@/foundation/request'
import { rowsOf } from '@/foundation/request/rowsOf'
import { ownShareBookNo } from '@/foundation/share/shareCode'
import { store } from '@/foundation/store'
import { addressOf, usePage, type RoutePath } from '@/runtime/pages'
import { queryText } from '@/runtime/routeTable'
import type { ActivityPlan } from '@/shell/popups/activityPlan'
import { loggedIn } from '@/shell/scan/scanDispatch'
import type { Coupon } from '@/wallet/shared/coupon'
import { stateByTime, type CampaignState } from './couponCampaign'

/** A coupon, or a subsidy with the amount of its ledger row. */
type Prize = Sparse<Coupon & { isSubsidy: boolean; amount: Amount }>

/** What the server says of the reader's part in a campaign. */
const joinStatus = {
  mayJoin: '000000',
  noneLeft: '107003',
  noneLeftToo: '108001',
  hasPrize: '107004',
} as const

/** A campaign that hands out a coupon. Those of the `older` layouts know no subsidy and no `noneLeftToo`. */
export function useCouponCampaign(id: string | undefined, { older = false } = {}) {
  const { route } = usePage()
  const plan = shallowRef<ActivityPlan>()
  const state = ref<CampaignState>()
  /** Once set, it stands in the button's place; empty while its details are unknown. */
  const prize = shallowRef<Prize>()
  const loading = ref(false)
  const failed = ref(false)

  const readCoupons = async () =>
    rowsOf(await getData<Prize[]>('/client/coupon/queryCouponByActivity', { activityId: id }))

  async function readSubsidy() {
    // The ledger may not list it yet.
    prize.value = { ...prize.value, isSubsidy: true }
    const income = { type: 4, orderType: 2, orderId: id }
    const row = rowsOf(await getData<Rows<Prize>>('/client/userFinance/queryFinanceHistory', income))?.[0]
    if (row) prize.value = { isSubsidy: true, amount: row.amount }
  }

  /** False when the server did not tell, or gave a code that no layout knows. */
  async function readJoinStatus() {
    const code = (await getData('/client/activityPlan/activityJoinStatus', { activityId: id })).resultCode
    if (code === joinStatus.mayJoin) state.value = 'open'
    else if (code === joinStatus.hasPrize) {
      state.value = 'gone'
      prize.value ??= {}
      const coupons = await readCoupons()
      if (coupons?.length) prize.value = coupons[0]
      else if (coupons && !older) await readSubsidy()
    } else if (code === joinStatus.noneLeft || (code === joinStatus.noneLeftToo && !older)) {
      const coupons = await readCoupons()
      if (!coupons) return false
      state.value = 'gone'
      prize.value = coupons[0] ?? prize.value
    }
    return Object.values<string>(joinStatus).includes(code)
  }

  /** Reads the campaign, unless it is given, and then what it holds for the reader. */
  async function load(given?: ActivityPlan) {
    loading.value = true
    const read = given ?? (await getData<ActivityPlan>('/client/activityPlan/detail', { id })).data
    failed.value = !read
    if (read) {
      plan.value = read
      const byTime = stateByTime(read)
      if (byTime === 'open' && store.loginStatus) failed.value = !(await readJoinStatus())
      else if (byTime) state.value = byTime
      else failed.value = true
    }
    loading.value = false
  }

  const take = recordStep({
    send: () => getData<Prize>('/client/activityPlan/receiveCouponByActivity', { id }),
    // A success has brought the prize already.
    read: async () => (prize.value || (await readJoinStatus()) ? { prize: prize.value } : undefined),
    isDone: ({ prize: held }) => !!held,
    async done(reply) {
      if (!reply) return
      const isCoupon = older || isSet(reply.data?.limitSmall)
      prize.value = isCoupon ? { ...reply.data, status: 1 } : {}
      if (!isCoupon) await readSubsidy()
    },
  })
  const receive = useAction(() => loggedIn() && take())

  const shareQuery = () => ({ from: 'share', id, inviterShareBookNo: ownShareBookNo() })
  const chatShare = () => ({ title: 'Pagora', path: addressOf(route as RoutePath, shareQuery()) })
  const timelineShare = () => ({ title: 'Pagora', query: queryText(shareQuery()) })

  return reactive({
    plan,
    state,
    prize,
    loading,
    failed,
    receiving: receive.busy,
    load,
    receive,
    chatShare,
    timelineShare,
  })
}

export type CouponCampaign = ReturnType<typeof useCouponCampaign>
