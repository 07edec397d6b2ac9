import { onScopeDispose, ref, watch } from 'vue'
import { pictureInfo } from '@/phone/pictures'
import { share } from '@/phone/sharing'
import { getStorage } from '@/phone/storage'
import { showToast } from '@/runtime/overlays'
import { pageShareContent, type ShareContent, type ShareRequest } from '@/runtime/pages'
import { latest } from '../async/latest'
import { inPassing, post } from '../request'
import { settings } from '../settings'

/** Fallback image for shares without one. */
export const TIMELINE_SHARE_FALLBACK = '/static/commonIcon/app-share.png'

/** Path of the home page, with the current user as inviter. */
export function invitingPath() {
  const { shareBookNo = '' } = getStorage('userMessage') ?? {}
  return `/pages/index/index?inviterShareBookNo=${encodeURIComponent(shareBookNo)}`
}

/** Default chat share for pages that define none. Counts towards the user's share task. */
export function defaultShareContent(): ShareContent {
  void inPassing(() => post('/client/userTaskProgress/complete?taskType=2'))
  return { title: 'Pagora', path: invitingPath() }
}

/** Shares the top page to a chat; `request` identifies the item when an item's own button was tapped. */
export async function sharePage(request?: ShareRequest) {
  const {
    title = 'Pagora',
    path = invitingPath(),
    imageUrl,
  } = (await pageShareContent('shareChat', request)) ?? defaultShareContent()
  const sent = await share({
    kind: 'card',
    accountId: settings.miniProgramId,
    path: path.replace(/^\//, ''),
    webAddress: settings.miniProgramWebAddress,
    image: imageUrl || TIMELINE_SHARE_FALLBACK,
    title,
  })
  if (sent === false) showToast('分享失败', { duration: 2000 })
}

const patience = 8000
const remote = /^(https?:\/\/(?!(tmp|usr|store)\/)|https:)/i
const accepted = ['', 'png', 'jpg', 'jpeg']

/** Downloads an image for a timeline share, which needs a local file; the fallback image on failure or timeout. */
export async function prepareTimelineImage(address?: string): Promise<string> {
  if (!address || address === TIMELINE_SHARE_FALLBACK) return TIMELINE_SHARE_FALLBACK
  let timer: ReturnType<typeof setTimeout> | undefined
  const late = new Promise<undefined>((resolve) => {
    timer = setTimeout(() => resolve(undefined), patience)
  })
  const info = await Promise.race([pictureInfo(address).catch(() => undefined), late])
  clearTimeout(timer)
  const usable = info?.path && !remote.test(info.path) && accepted.includes((info.type ?? '').toLowerCase())
  return usable ? info.path : TIMELINE_SHARE_FALLBACK
}

/** Prefetches a page's timeline share image whenever its URL changes. */
export function timelineShareImageMixin(source: () => string | undefined) {
  const timelineShareImagePath = ref(TIMELINE_SHARE_FALLBACK)
  const newest = latest()
  watch(
    () => source() ?? '',
    async (address) => {
      timelineShareImagePath.value = TIMELINE_SHARE_FALLBACK
      const path = await newest(prepareTimelineImage(address))
      if (path) timelineShareImagePath.value = path
    },
    { immediate: true },
  )
  onScopeDispose(newest.drop)
  return { timelineShareImagePath }
}
