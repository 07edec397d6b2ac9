import { wait } from '@/foundation/async/wait'
import { settings } from '@/foundation/settings'
import { prepareTimelineImage, TIMELINE_SHARE_FALLBACK } from '@/foundation/share/share'
import { removeLocalFile } from '@/phone/localFiles'
import { compressPicture, fileSize } from '@/phone/pictures'
import { share, type ShareContent, type ShareTarget } from '@/phone/sharing'
import { getStorage } from '@/phone/storage'
import { isWechatInstalled } from '@/phone/system'
import { queryText } from '@/runtime/routeTable'
import { benefitEntryPath } from '@/shell/popups/campaignLink'

export const BENEFIT_TITLE = '万本好书共享读，阅读好礼免费领'
const BENEFIT_FRIEND_TITLE = '邀您一起免费读好书'
const BENEFIT_IMAGE_VERSION = '20261125'

export const coverFailed = '分享图片准备失败，请重试'

const benefitImageUrl = (name: string) =>
  `${settings.api.replace(/\/$/, '')}/readingBenefit/${name}?v=${BENEFIT_IMAGE_VERSION}`

const randomText = () => Math.random().toString(36).slice(2)
const shareEventId = () => [Date.now().toString(36), randomText(), randomText()].join('-')

/** The way into the benefit for whoever gets a shared link, with the numbers of the one who shared it. */
export function benefitSharePath() {
  const { shareBookNo, userId } = getStorage('userMessage') ?? {}
  const sharer = queryText({
    inviterShareBookNo: shareBookNo || undefined,
    ...(userId && { userId, shareEventId: shareEventId() }),
  })
  return benefitEntryPath('friend') + (sharer && `&${sharer}`)
}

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

let friendPicture: Promise<string | undefined> | undefined

/** What is shared to a chat. Its picture is a local copy, or the server's when the copy takes too long. */
export async function benefitFriendShare() {
  const remote = benefitImageUrl('share.jpg')
  friendPicture ??= prepareTimelineImage(remote).then((path) =>
    path === TIMELINE_SHARE_FALLBACK ? (friendPicture = undefined) : path,
  )
  const local = await Promise.race([friendPicture, wait(2500)])
  return { title: BENEFIT_FRIEND_TITLE, path: benefitSharePath(), imageUrl: local || remote }
}

/** Bytes; WeChat refuses a larger thumbnail. */
const thumbnailLimit = 28_672
const compressions = [
  { longest: 500, quality: 0.8 },
  { longest: 400, quality: 0.6 },
]
const thumbnails = new Map<string, string>()

/** A local picture made small enough for a card. Every try starts from the source. */
export async function prepareNativeBenefitCover(source: string) {
  const known = thumbnails.get(source)
  if (known) return known
  let path: string | undefined = source
  let size = await fileSize(path)
  for (const { longest, quality } of compressions) {
    if (size <= thumbnailLimit) break
    if (path !== source) removeLocalFile(path)
    path = await compressPicture(source, longest, quality)
    size = path ? await fileSize(path) : 0
  }
  if (!path || !size || size > thumbnailLimit) throw new Error(coverFailed)
  thumbnails.set(source, path)
  return path
}

async function handOver(content: ShareContent, target: ShareTarget, started?: () => void) {
  if (!(await isWechatInstalled())) throw new Error('请先安装微信')
  const sent = share(content, target)
  started?.()
  if ((await sent) === false) throw new Error('分享失败，请重试')
}

/** Shares the benefit to a chat as a card; rejects with an error whose message can be shown. */
export async function shareBenefitFriend() {
  const { title, path, imageUrl } = await benefitFriendShare()
  const picture = await prepareTimelineImage(imageUrl)
  if (picture === TIMELINE_SHARE_FALLBACK) throw new Error(coverFailed)
  const image = await prepareNativeBenefitCover(picture)
  const target = { accountId: settings.miniProgramId, webAddress: settings.miniProgramWebAddress }
  await handOver({ kind: 'card', ...target, path: path.slice(1), image, title }, 'chat')
}

/** Shares the benefit to the timeline, and rejects likewise. `started` runs before WeChat reports back. */
export async function shareBenefitTimeline(started?: () => void) {
  const renderer = renderers.at(-1)
  if (!renderer) throw new Error('分享图片准备中，请稍后重试')
  const image = await renderer.cover()
  await handOver({ kind: 'image', image }, 'timeline', started).finally(() => removeLocalFile(image))
}
