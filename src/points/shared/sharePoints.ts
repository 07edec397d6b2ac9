import { appShare, shareTypes } from '@/foundation/share/appShare'
import { store } from '@/foundation/store'
import { removeLocalFile } from '@/phone/localFiles'
import { hideLoading, showLoading } from '@/runtime/overlays'

/**
 * Sends the points card to a WeChat chat, or its banner if it can't be drawn. Resolves once the share has begun;
 * `counted` runs when it counts for the share task.
 */
export async function sharePoints(title: string, counted?: () => unknown) {
  const banner = `${store.imgUrl}/myImg/share_points.png`
  showLoading('生成中...')
  const file = await import('./drawPoints').then(({ drawPoints }) => drawPoints(banner)).catch(() => '')
  hideLoading()
  // Not awaited: WeChat never answers when the user stays there.
  void appShare(shareTypes.image, '', file || banner, title, counted).then(() => removeLocalFile(file))
}
