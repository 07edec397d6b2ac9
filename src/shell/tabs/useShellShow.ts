import { setRegion } from '@/foundation/place/location'
import { canshu, getQueryDiscount, zhekou } from '@/foundation/request/parameters'
import { network } from '@/foundation/device/phoneServices'
import type { City } from '@/foundation/place/region'
import { getData, type Rows } from '@/foundation/request'
import { appscrope } from '@/foundation/share/shareCode'
import { store } from '@/foundation/store'
import { checkAppUpdate } from '@/foundation/start/update'
import { hideLaunchScreen } from '@/phone/appLife'
import { getStorage, removeStorage, setStorage } from '@/phone/storage'
import { onHide, onShow, onUnload } from '@/runtime/pages'

/** The shell always works outside of any organisation or pavilion. */
export function leaveOrganize() {
  store.setValue('quyu', '')
  removeStorage('organizeId')
}

/** Until the user chooses one, the first region of the list is the region; without a list the shell goes on. */
async function takeRegion() {
  const region = getStorage<City>('cityName')
  if (region) return store.setValue('cityName', region)
  const reply = await getData<Rows<City>>('/client/city/query')
  const [first] = reply?.data?.list ?? []
  if (first && !getStorage('cityName')) setRegion(first)
}

const subsidyPage = 'shBookConstructionSubsidyPage'
async function keepSubsidyPage() {
  const reply = await canshu(subsidyPage)
  if (reply) setStorage(subsidyPage, reply.data?.[subsidyPage])
}

const makeShareCode = () => store.loginStatus && !store.AppfilePathf && void appscrope()

/** `refresh` runs each time the shell comes into sight, once there is a network; `rest` when it goes. */
export function useShellShow(refresh: () => void, rest: () => void) {
  onShow(async () => {
    store.showLoading(false)
    store.setValue('sceneCode', '')
    if (!(await network())) return
    void hideLaunchScreen()
    setTimeout(checkAppUpdate, 1500)
    void getQueryDiscount('brOrderMonthDayRentDiscount')
    void keepSubsidyPage()
    await takeRegion()
    refresh()
    makeShareCode()
  })

  function leave() {
    rest()
    removeStorage('allNum')
    removeStorage('shareAddress')
    leaveOrganize()
  }

  onHide(() => {
    leave()
    makeShareCode()
    void zhekou()
  })

  onUnload(leave)
}
