import { getData, post } from '@/foundation/request'
import { TIMELINE_SHARE_FALLBACK } from '@/foundation/share/share'
import { store } from '@/foundation/store'
import { removeLocalFile } from '@/phone/localFiles'
import { share } from '@/phone/sharing'
import { getStorage } from '@/phone/storage'
import type { ShareContent } from '@/runtime/pages'
import { queryText } from '@/runtime/routeTable'
import { benefitEntryPath } from '@/shell/popups/campaignLink'

export const BENEFIT_TITLE = '万本好书共享读，阅读好礼免费领'

export interface BenefitCoupon {
  couponId: string
  /** Yuan. */
  amount?: number | null
  used?: boolean
  endTime?: string | null
}

/** The state of the reader's free reading coupon of the month. */
export interface ReadingBenefit {
  activityId?: string
  canClaim?: boolean
  /** Until when a coupon that is claimed now can be used. */
  monthEnd?: string | null
  coupon?: BenefitCoupon | null
}

/** Resolves with the state that the reply tells; rejects with an error whose message can be shown. */
export async function benefitRequest(op: 'status' | 'claim', data = {}, method: 'GET' | 'POST' = 'GET') {
  const ask = method === 'GET' ? getData : post
  const reply = await ask<ReadingBenefit>(`/client/readingBenefit/${op}`, data, 'wutip')
  if (reply?.resultCode === '000000') return reply.data ?? undefined
  throw new Error(reply?.resultDes || '请稍后重试')
}

const randomText = () => Math.random().toString(36).slice(2)

/** The way into the benefit for whoever gets a shared link, with the numbers of the one who shared it. */
export function benefitSharePath() {
  const { shareBookNo, userId } = getStorage('userMessage') ?? {}
  const shareEventId = userId && [Date.now().toString(36), randomText(), randomText()].join('-')
  const sharer = queryText({ inviterShareBookNo: shareBookNo || undefined, userId, shareEventId })
  return benefitEntryPath('friend') + (sharer && `&${sharer}`)
}

export const coverFailed = '分享图片准备失败，请重试'

/** Those of the pages that place `readingBenefitShareCover`; the newest draws. */
const renderers: { cover: () => Promise<string>; codeCard: () => Promise<{ timeline: string }> }[] = []
type Renderer = (typeof renderers)[number]

/** Both resolve with local files. Returns the function that takes them off again. */
export function registerBenefitShareRenderer(cover: Renderer['cover'], codeCard: Renderer['codeCard']) {
  const own = { cover, codeCard }
  renderers.push(own)
  return () => void (renderers.includes(own) && renderers.splice(renderers.indexOf(own), 1))
}

let timelinePicture = ''
let preparing: Promise<unknown> | undefined

/** The code card if it has been drawn, else the app's icon; the card is then drawn for the next time. */
export function benefitShareImage() {
  if (timelinePicture) return timelinePicture
  preparing ??= renderers
    .at(-1)
    ?.codeCard()
    .then(({ timeline }) => (timelinePicture = timeline))
    .catch(() => (preparing = undefined))
  return TIMELINE_SHARE_FALLBACK
}

export const benefitFriendShare = (): ShareContent => ({
  title: '邀您一起免费读好书',
  path: benefitSharePath(),
  imageUrl: benefitShareImage(),
})

/** Shares the benefit to the timeline, once `ready`; rejects with an error whose message can be shown. */
export async function shareBenefitTimeline(ready: () => void) {
  const renderer = renderers.at(-1)
  if (!renderer) throw new Error('分享图片准备中，请稍后重试')
  if (!store.weixinInstall) throw new Error('请先安装微信')
  const image = await renderer.cover()
  ready()
  const shared = await share({ kind: 'image', image }, 'timeline')
  removeLocalFile(image)
  if (!shared) throw new Error('分享失败，请重试')
}

/** "2025-03-05 23:59:59" as "2025年3月5日"; anything else as it is. */
export function formatBenefitExpiry(text?: string | null) {
  const [, year, month, day] = /^(\d{4})[年./-](\d{1,2})[月./-](\d{1,2})/.exec(text ?? '') ?? []
  return year ? `${year}年${Number(month)}月${Number(day)}日` : (text ?? '')
}
