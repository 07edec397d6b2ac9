import { watch } from 'vue'
import { setRegion } from '@/foundation/place/location'
import { canshu, getQueryDiscount, zhekou } from '@/foundation/request/parameters'
import { network } from '@/foundation/device/phoneServices'
import type { City } from '@/foundation/place/region'
import { getData, success, type Rows } from '@/foundation/request'
import { rowsOf } from '@/foundation/request/rowsOf'
import { appscrope } from '@/foundation/share/shareCode'
import { store } from '@/foundation/store'
import { hideLaunchScreen } from '@/phone/appLife'
import { getStorage, removeStorage, setStorage } from '@/phone/storage'
import { onHide, onShow, pageStack, usePage } from '@/runtime/pages'

/** The shell always works outside of any organisation or pavilion. */
export function leaveOrganize() {
  store.setValue('quyu', '')
  removeStorage('organizeId')
}

/** Defaults to the first region in the server's list until the user picks one. */
async function takeRegion() {
  const region = getStorage('cityName')
  if (region) return store.setValue('cityName', region)
  const reply = await getData<Rows<City>>('/client/city/query')
  const [first] = rowsOf(reply) ?? []
  if (first && !getStorage('cityName')) setRegion(first)
}

const subsidyPage = 'shBookConstructionSubsidyPage'
async function keepSubsidyPage() {
  const reply = await canshu(subsidyPage)
  if (success(reply)) setStorage(subsidyPage, reply.data?.[subsidyPage])
}

const lookForUpdate = () =>
  import('@/foundation/start/update').then(
    ({ checkAppUpdate }) => checkAppUpdate(),
    // The next start asks again.
    () => undefined,
  )

const makeShareCode = () => store.loginStatus && !store.AppfilePathf && void appscrope()

/** Runs `refresh` when the shell is shown while online or comes online while shown, and `rest` when it is hidden. */
export function useShellShow(refresh: () => void, rest: () => void) {
  const page = usePage()
  onShow(async () => {
    store.showLoading(false)
    store.setValue('sceneCode', '')
    store.setValue('verdoscope', 0)
    store.setValue('inviterUserId', '')
    if (await network()) return fill()
    addEventListener('online', onSignal)
  })

  const onSignal = () => page.visible && void fill()

  async function fill() {
    void hideLaunchScreen()
    setTimeout(lookForUpdate, 1500)
    void getQueryDiscount('brOrderMonthDayRentDiscount')
    void keepSubsidyPage()
    await takeRegion()
    refresh()
    makeShareCode()
  }

  function leave() {
    rest()
    removeEventListener('online', onSignal)
    removeStorage('allNum')
    removeStorage('shareAddress')
    leaveOrganize()
  }

  onHide(() => {
    leave()
    makeShareCode()
    void zhekou()
  })

  // Not on unmount: by then the page below has taken up its own organisation.
  watch(() => pageStack.includes(page), leave, { flush: 'sync' })
}
