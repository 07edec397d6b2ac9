import { share } from '@/phone/sharing'
import { getStorage } from '@/phone/storage'
import { showToast } from '@/runtime/overlays'
import { inPassing, post } from '../request'
import { settings } from '../settings'

/** The version of the mini-program that codes and cards lead to. */
export const envVersion = () => 'release'

/** What is sent to a chat: the image alone, or a card that opens a page of the mini-program. */
export const shareTypes = { image: 2, card: 5 } as const

/**
 * Shares to a WeChat chat. What WeChat reports as sent counts for the user's share task; `counted` runs once the server
 * knows of it. Resolves as `share` does.
 */
export async function appShare(
  type: (typeof shareTypes)[keyof typeof shareTypes],
  path: string,
  image: string,
  title?: string,
  counted?: () => unknown,
) {
  const sent = await share(
    type === shareTypes.image
      ? { kind: 'image', image }
      : {
          kind: 'card',
          accountId: settings.miniProgramId,
          path,
          webAddress: settings.miniProgramWebAddress,
          image,
          title: title || 'Pagora一起分享读书',
        },
  )
  if (sent === false) showToast('分享失败', { duration: 2000 })
  if (!sent) return sent
  const { userId = '' } = getStorage('userMessage') ?? {}
  const report = `/client/userTaskProgress/complete?taskType=2&userId=${encodeURIComponent(userId)}`
  void inPassing(() => post(report)).then(counted)
  return sent
}
