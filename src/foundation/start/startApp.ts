import { watch } from 'vue'
import { exitApp, hideLaunchScreen, onBackKey, onOpenedByLink, startAppLife } from '@/phone/appLife'
import { setStorage } from '@/phone/storage'
import { isWechatInstalled, prepareSystem, systemInfo } from '@/phone/system'
import { onAppHide, onAppShow } from '@/runtime/appEvents'
import { hideLoading, showToast } from '@/runtime/overlays'
import { pressBack, topPage } from '@/runtime/pageStack'
import { loadBenefitWelcome } from '../login/benefitWelcome'
import { restoreLogin } from '../login/loginRecord'
import { basketCount, getShareData } from '../login/loginState'
import { getQueryDiscount } from '../request/parameters'
import { atStart } from '../request'
import { store } from '../store'
import { openLink } from './openLink'

/** Prepares what the first page reads and sets everything else going; nothing here keeps a page waiting. */
export function startApp() {
  startAppLife()
  restoreLogin()
  measure()
  void prepareSystem().then(measure)
  setStorage('isShowMsgg', '1')
  comeToFront()
  onAppShow(comeToFront)
  onAppHide(goToBack)
  void onBackKey(() => pressBack() === 'leave' && leave())
  void onOpenedByLink(openLink)
  uncoverFirstPage()
  setTimeout(askServer)
}

function measure() {
  const info = systemInfo()
  store.setValue('appmsg', info)
  store.setValue('navHeight', {
    titleBarHeight: info.model.includes('iPhone') ? 44 : 48,
    statusBarHeight: info.statusBarHeight,
  })
  store.setValue('systemHeight', info.windowHeight)
  store.setValue('systemWeight', info.windowWidth)
  if (info.safeAreaBottom > 0) store.setValue('isPhone', 1)
}

function askServer() {
  atStart(() => {
    void basketCount()
    void getShareData()
    void getQueryDiscount('brOrderMonthDayRentDiscount')
  })
  void loadBenefitWelcome()
  if (store.appmsg?.platform === 'ios') {
    void isWechatInstalled().then((installed) => store.setValue('weixinInstall', installed))
  }
  if (import.meta.env.DEV) void import('@/phone/desk/notifications').then((desk) => desk.showSentMessages())
}

/** The home tab reloads the next time it is shown. */
const comeToFront = () => setStorage('homeRefresh', 1)

function goToBack() {
  // Checkouts recalculate their fees when the user comes back.
  store.setValue('selementXP', 1)
  setStorage('homeRefresh', 1)
  hideLoading()
}

let leaveUntil = 0

function leave() {
  if (Date.now() < leaveUntil) return void exitApp()
  leaveUntil = Date.now() + 2000
  showToast('再按一次退出应用', { duration: 2000 })
}

/** The splash screen stays until a page has been painted; the entry page usually just redirects. */
function uncoverFirstPage() {
  const stop = watch(
    () => topPage()?.component,
    (component) => {
      if (!component) return
      requestAnimationFrame(() =>
        requestAnimationFrame(() => {
          if (!topPage()?.component) return
          stop()
          void hideLaunchScreen()
        }),
      )
    },
    { flush: 'post' },
  )
}
