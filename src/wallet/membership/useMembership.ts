import { computed } from 'vue'
import { fixed, orZero } from '@/foundation/money'
import { hasVip, queryUserHome, type UserHome } from '@/foundation/records/user'
import { isAnswered, missingLogin, success } from '@/foundation/request'
import { ownShareBookNo } from '@/foundation/share/shareCode'
import { store } from '@/foundation/store'
import { getStorage } from '@/phone/storage'
import { addressOf, onShow, openPage } from '@/runtime/pages'
import { useRecord } from '@/foundation/async/useRecord'
import { isMonthCard, queryPlan, queryPlans, svip, vip, type VipInfo } from './vipInfo'

interface Membership {
  user: UserHome
  /** -1 without a plan. */
  vipType: number
  held?: VipInfo | null
  /** The plan whose rules are shown and whose duration a renewal names. */
  plan?: VipInfo
}

async function readMembership(): Promise<Membership | undefined> {
  const reply = await queryUserHome()
  if (reply.resultCode === missingLogin.resultCode || !store.loginStatus) return { user: {}, vipType: -1 }
  if (!success(reply)) return
  const user = reply.data ?? {}
  const detail = user.vipInfoId ? await queryPlan(user.vipInfoId) : { resultCode: '000000', data: null }
  // Whoever held a plan that the server doesn't tell any more can renew all the same.
  if (!isAnswered(detail)) return
  const held = detail.data
  const vipType = Number(held?.vipType) || -1
  const plans = (await queryPlans(vipType)) ?? []
  const running = hasVip(user) && plans.find(({ id }) => String(id) === String(user.vipInfoId))
  return { user, vipType, held, plan: running || plans[0] }
}

async function readInvitation() {
  const [vipPlans, svipPlans] = await Promise.all([queryPlans(vip), queryPlans(svip)])
  const month = vipPlans?.filter(isMonthCard).at(-1)
  const reward = orZero(svipPlans?.at(-1)?.userProfitDivideRatio)
  return { monthPrice: Math.max(0, orZero(month?.initPayPrice)), reward: reward ? fixed(reward) : '' }
}

/** The user's membership, and the invitation that a member can send. */
export function useMembership() {
  const { record: membership, failed, load: loadMembership } = useRecord(readMembership)
  const { record: invitation, load: loadInvitation } = useRecord(readInvitation)
  const status = computed(() => Number(membership.value?.user.vipStatus))

  async function load() {
    await loadMembership()
    if (status.value) await loadInvitation()
  }
  onShow(load)

  const renew = (fromtype: '' | 'shenji' = '') =>
    openPage('/pagesmy/pages/setUp/memberVip', {
      from: 'yikai',
      fromtype,
      fromCardtype: (membership.value?.plan ?? membership.value?.held)?.type,
      vipStatus: status.value,
    })

  const shareContent = () => ({
    path: addressOf('/pagesmy/pages/setUp/memberVip', {
      from: 'share',
      inviterUserId: getStorage('userId') ?? '',
      inviterShareBookNo: ownShareBookNo(),
    }),
    title: `点此进入，购买Pagora会员 首购只需${invitation.value?.monthPrice || 9.9}元，立享超值优惠！`,
    imageUrl: `${store.imgUrl}/share/membervipshare.png`,
  })

  return {
    membership,
    reward: computed(() => invitation.value?.reward),
    failed,
    load,
    renew,
    shareContent,
  }
}
