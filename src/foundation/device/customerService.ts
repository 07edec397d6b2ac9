import { wait } from '@/foundation/async/wait'
import { settings } from '@/foundation/settings'
import { isHarmony, openInBrowser } from '@/phone/browser'
import { isWechatInstalled } from '@/phone/system'
import { showModal, showToast } from '@/runtime/overlays'

/** Opens the customer-service chat by its link, which the system passes on to WeChat where it can. */
export async function openCustomerService() {
  const reachable = isHarmony() || (await isWechatInstalled().catch(() => undefined))
  if (reachable === undefined) {
    showToast('获取服务失败，将打开客服链接', { duration: 2000 })
    await wait(2000)
  } else if (!reachable)
    await showModal({ content: '微信服务暂不可用，将为您打开客服链接', showCancel: false })
  openInBrowser(settings.customerServiceLink)
}

/** The same chat where only WeChat will do. */
export async function appCustomService() {
  const installed = await isWechatInstalled().catch(() => undefined)
  if (installed) openInBrowser(settings.customerServiceLink)
  else if (installed === undefined) showToast('获取服务失败，不支持该操作。', { icon: 'fail' })
  else await showModal({ content: '当前环境不支持微信操作!', showCancel: false })
}
