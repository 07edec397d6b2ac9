import { computed, ref, shallowRef } from 'vue'
import { ticksStay } from '@/foundation/login/ticksStay'
import { fixed } from '@/foundation/money'
import { isNewSum } from '@/foundation/pay/newSum'
import { hadVip, neverHadVip, queryUserHome, type UserHome } from '@/foundation/records/user'
import { getData, isAnswered, isRefused, success } from '@/foundation/request'
import { store } from '@/foundation/store'
import { hideToast, showToast } from '@/runtime/overlays'
import { replacePage, usePage, type Query } from '@/runtime/pages'
import { parseQuery } from '@/runtime/routeTable'
import { useRecord } from '@/foundation/async/useRecord'
import {
  codeFault,
  payablePrice,
  queryPlan,
  queryPlans,
  queryUpgrades,
  svip,
  vip,
  type CodePavilion,
  type VipInfo,
} from './vipInfo'

/** The parameters of a scanned link, which may still be encoded as a whole. */
function linkQuery(q = '') {
  const link = q.includes('?') ? q : (parseQuery(`q=${q}`).q ?? '')
  return link.includes('scene') ? parseQuery(link.slice(link.indexOf('?') + 1)) : undefined
}

/** Keeps the inviter and the discount code for the login and the order. */
function takeQuery({ q, from, scene, inviterShareBookNo, inviterUserId }: Query) {
  const link = linkQuery(q)
  if (link) store.setValue('sceneCode', link.scene ?? '')
  if (scene) store.setValue('sceneCode', scene)
  if (inviterShareBookNo) store.setValue('inviterShareBookNo', inviterShareBookNo)
  // An earlier invitation was only looked at, unless it has led to the member's own page and from there to a renewal.
  if (inviterUserId || from !== 'yikai') store.setValue('inviterUserId', inviterUserId ?? '')
  return { scene: link || scene || from === 'share' ? 1 : 0, warehouseCode: link?.warehouseCode ?? '' }
}

/** What the purchase page offers: a first membership, a renewal or an upgrade, and at which prices. */
export function useVipOffer() {
  const page = usePage()
  const { from, fromtype, fromCardtype, vipStatus } = page.query
  const { scene, warehouseCode } = takeQuery(page.query)
  const upgrade = fromtype === 'shenji'
  const renewal = ref(from === 'yikai')
  let expired = hadVip({ vipStatus })

  /** Unknown until the page knows what the user holds. */
  const vipType = ref<number>()
  const undecided = ref(false)
  const index = ref(0)
  const accepted = shallowRef<{ vipDiscountCode: string; recommendWarehouseCode?: string | null }>()
  // An invited user's order carries the inviter instead of the code.
  const code = computed(() => (store.inviterUserId ? undefined : accepted.value))

  const { record: plans, failed, load: loadPlans } = useRecord(readPlans)
  async function readPlans(): Promise<VipInfo[] | undefined> {
    if (!upgrade) return queryPlans(vipType.value, plans.value)
    return (await queryUpgrades(plans.value))?.filter(({ type }) => String(type) === fromCardtype)
  }
  const plan = computed(() => plans.value?.[index.value] ?? plans.value?.[0])
  const priceOf = (offered: VipInfo) => (upgrade ? offered.upgradeFee : payablePrice(offered, !!code.value))

  /** Reads the plans again; true when the page has shown what the chosen one costs now. */
  async function isPriceSeen() {
    const shown = () => plan.value && `${plan.value.id} ${fixed(priceOf(plan.value))}`
    const before = shown()
    if (!(await loadPlans())) return false
    // The price that was shown counts, should the server refuse to tell another.
    hideToast()
    return !isNewSum(before, shown())
  }

  function showType(type: number) {
    // The plans of one type must never be bought under the card of the other.
    if (type !== vipType.value) plans.value = undefined
    vipType.value = type
    return loadPlans()
  }

  let isTypeKnown = true
  /** A running membership is renewed as it is, if the server tells what it is. */
  const isFixed = () => renewal.value && !expired && isTypeKnown

  function chooseType(type: number) {
    if (type === vipType.value || !vipType.value) return
    if (upgrade) showToast('升级会员不可选择VIP类型')
    else if (isFixed()) showToast('会员续费不可选择VIP类型')
    else void showType(type)
  }

  /** Resolves with whether the code counts from now on. */
  async function checkCode(vipDiscountCode: string, issuer = '') {
    const reply = await getData<CodePavilion>('/client/bookWarehouse/queryBookWarehouseByVipDiscount', {
      vipDiscount: vipDiscountCode.length === 6 ? vipDiscountCode : '',
      warehouseCode: issuer,
    })
    if (!success(reply)) return false
    const fault = codeFault(reply.data)
    if (fault) showToast(fault)
    else accepted.value = { recommendWarehouseCode: reply.data?.warehouseCode, vipDiscountCode }
    return !fault
  }

  async function enterCode(typed: string) {
    const counts = await checkCode(typed)
    if (counts) store.setValue('sceneCode', typed)
    return counts
  }

  async function heldType({ vipInfoId }: UserHome) {
    if (!vipInfoId) return vip
    const reply = await queryPlan(vipInfoId)
    if (!isAnswered(reply)) return undefined
    // Of a withdrawn plan the server may tell nothing.
    if (isRefused(reply)) hideToast()
    const type = Number(reply.data?.vipType)
    isTypeKnown = type === svip || type === vip
    return type === svip ? svip : vip
  }

  /** The type to open on; nothing when that can't be told, or when the page has made way for the member's own. */
  async function openingType() {
    if (upgrade) return svip
    if (!scene && !renewal.value) return vip
    const reply = await queryUserHome()
    if (!isAnswered(reply)) return
    const user = (success(reply) && reply.data) || {}
    isTypeKnown = success(reply) && !!reply.data
    if (!renewal.value) {
      if (user.vipStatus == null || neverHadVip(user)) return vip
      if (!store.sceneCode) {
        await replacePage('/pagesmy/pages/setUp/memberMyVip', { scene: 1 })
        return
      }
      renewal.value = true
      expired = hadVip(user)
    }
    return heldType(user)
  }

  const stay = ticksStay()

  async function load() {
    undecided.value = false
    const stays = stay()
    if (store.sceneCode && !upgrade && !accepted.value) void checkCode(store.sceneCode, warehouseCode)
    const type = await openingType()
    if (type) await showType((stays && !isFixed() && vipType.value) || type)
    else undecided.value = true
  }

  return {
    scene,
    upgrade,
    renewal,
    vipType,
    plans,
    plan,
    index,
    code,
    failed: computed(() => failed.value || undecided.value),
    priceOf,
    isPriceSeen,
    chooseType,
    enterCode,
    load,
    retry: () => (vipType.value ? loadPlans() : load()),
  }
}

export type VipOffer = ReturnType<typeof useVipOffer>
