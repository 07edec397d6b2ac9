import { ref, shallowRef, watch } from 'vue'
import { latest } from '@/foundation/async/latest'
import { useAction } from '@/foundation/async/useAction'
import { forThisUser } from '@/foundation/login/forThisUser'
import { benefitRequest } from '@/foundation/request/benefitRequest'
import { store } from '@/foundation/store'
import { showToast } from '@/runtime/overlays'
import { onShow, onUnload, openPage, usePage, type Query } from '@/runtime/pages'
import { loggedIn } from '@/shell/scan/scanDispatch'
import { benefitShareImage, shareBenefitFriend } from '../shared/benefitShare'
import type { ReadingBenefit } from '../shared/readingBenefit'

export const openBookCity = () => openPage('/pages/index/index', { state: 1 })

const outcomeOf = (request: Promise<ReadingBenefit | undefined>) =>
  forThisUser<{ benefit?: ReadingBenefit; error?: Error }>(
    request.then(
      (benefit) => ({ benefit }),
      (error: Error) => ({ error }),
    ),
  )

/** The monthly coupon of whoever is logged in: its state, the claim and the invitation. */
export function useBenefit({ url, id }: Partial<Query>) {
  const page = usePage()
  /** Addressed by its code, the server picks the current campaign. */
  const byLink = url === 'reading_benefit'
  let campaignId = byLink ? undefined : id
  const benefit = shallowRef<ReadingBenefit>()
  const phase = ref<'loading' | 'ready' | 'failed'>('loading')
  const successShow = ref(false)
  const newestStatus = latest()
  const newestShare = latest()
  const sharing = ref(false)
  let shownBefore = page.isReopened
  let gone = false

  async function refresh(redirect = true) {
    const asked = benefitRequest('status', { id: (!byLink && campaignId) || undefined }, 'GET', redirect)
    const outcome = await newestStatus(outcomeOf(asked))
    if (!outcome) return
    phase.value = outcome.error ? 'failed' : 'ready'
    if (!outcome.error) {
      benefit.value = outcome.benefit
      campaignId = outcome.benefit?.activityId || campaignId
    } else if (redirect || store.loginStatus) showToast('加载失败，请稍后重试')
  }

  function onContentShow() {
    newestShare.drop()
    sharing.value = false
    benefitShareImage()
    // Only once: a visitor who leaves the login page must not be sent back to it.
    void refresh(!shownBefore)
    shownBefore = true
  }

  const claim = useAction(async () => {
    if (benefit.value?.monthlyClaimed) return openBookCity()
    if (!loggedIn() || !benefit.value?.canClaim) return
    newestStatus.drop()
    const outcome = await outcomeOf(benefitRequest('claim', { id: campaignId }, 'POST'))
    if (!outcome || gone) return
    if (outcome.error) {
      await refresh()
      if (gone) return
      // Only the answer was lost.
      if (!benefit.value?.monthlyClaimed) return showToast(outcome.error.message)
    } else {
      newestStatus.drop()
      benefit.value = outcome.benefit
    }
    successShow.value = !!benefit.value?.coupon
  })

  async function invite() {
    if (!loggedIn() || sharing.value) return
    sharing.value = true
    const failure = await newestShare(
      shareBenefitFriend().then(
        () => '',
        (error: Error) => error.message || '分享失败，请重试',
      ),
    )
    if (failure === undefined) return
    sharing.value = false
    if (failure) showToast(failure)
  }

  watch(
    () => store.loginStatus && store.userInfo.userId,
    () => {
      newestStatus.drop()
      benefit.value = undefined
      phase.value = 'loading'
      successShow.value = false
      if (page.visible) onContentShow()
    },
  )
  onShow(onContentShow)
  onUnload(() => {
    gone = true
    newestStatus.drop()
    newestShare.drop()
  })

  return { benefit, phase, successShow, sharing, refresh, claim, invite }
}
