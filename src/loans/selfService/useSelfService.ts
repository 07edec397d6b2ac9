import { computed, ref, shallowRef } from 'vue'
import { useAction } from '@/foundation/async/useAction'
import { wxshouquan } from '@/foundation/device/phoneServices'
import { isMembersOnly, type Pavilion } from '@/foundation/records/bookWarehouse'
import { pavilionDetail } from '@/foundation/records/pavilions'
import { hasVip, neverHadVip, queryUserHome, type UserHome } from '@/foundation/records/user'
import { getData, success } from '@/foundation/request'
import { zhekou } from '@/foundation/request/parameters'
import { store } from '@/foundation/store'
import type { WarehouseAccess } from '@/organisations/shared/warehouseAccess/warehouseAccess'
import { openWarehouseJoin } from '@/organisations/shared/warehouseAccess/warehouseAccessClient'
import { removeStorage, setStorage } from '@/phone/storage'
import { onLoad, onShow, openPage, topPage, usePage } from '@/runtime/pages'
import type { BookSmartLock } from '../shared/lock/bookSmartLock'

const forMembers = 3

/** What a reader at a pavilion's door may do: open it, or join or become a member first; and the way to its books. */
export function useSelfService() {
  const page = usePage()
  const warehouseCode = page.query.warehouseCode || page.query.scene || ''
  const usergHouse = shallowRef<Pavilion>({})
  const mustJoin = ref(false)
  /** Only known where the door is for members. */
  const profile = shallowRef<UserHome>()
  let openPermisType: number | undefined

  /** Nothing when it could not be read. */
  async function canBorrow() {
    const reply = await getData<WarehouseAccess>('/client/warehouseAccess/state', { warehouseCode })
    return success(reply) ? !!reply.data?.canBorrow : undefined
  }

  async function checkOrganisation() {
    const reply = await pavilionDetail(warehouseCode, { flag: 'organizeNo' })
    if (!success(reply)) return
    usergHouse.value = reply.data ?? {}
    if (!isMembersOnly(reply.data)) return
    const allowed = await canBorrow()
    if (allowed !== undefined) mustJoin.value = !allowed
  }

  /** Repeated on later shows only while it stands in the reader's way: after a login, or a look at the memberships. */
  async function checkPermission() {
    if (openPermisType === undefined) {
      const path = '/client/bookSmartLock/queryWarehouseLockByType'
      // The reply also holds the lock's password, which is not kept.
      const reply = await getData<Pick<BookSmartLock, 'openPermisType'>>(path, { warehouseCode })
      if (success(reply)) openPermisType = Number(reply.data?.openPermisType)
    }
    if (openPermisType !== forMembers || hasVip(profile.value)) return
    const reply = await queryUserHome(getData)
    if (success(reply)) profile.value = reply.data ?? {}
  }

  onLoad(() => {
    removeStorage('organizeId')
    void zhekou()
    if (!store.loginStatus) void openPage('/pages/index/login', { from: 'selfhelp' })
  })
  onShow(() => {
    removeStorage('organizeId')
    if (warehouseCode && store.loginStatus) return Promise.all([checkPermission(), checkOrganisation()])
  })

  const join = ({ ownerId }: Pavilion) => openWarehouseJoin(warehouseCode, ownerId)
  const openMembership = () =>
    openPage(
      neverHadVip(profile.value) ? '/pagesmy/pages/setUp/memberVip' : '/pagesmy/pages/setUp/memberMyVip',
    )

  const mainButton = computed(() => {
    if (mustJoin.value)
      return { name: '申请加入', icon: 'i-tabler-user-plus', go: () => join(usergHouse.value) }
    if (profile.value && !hasVip(profile.value))
      return { name: '开通会员', icon: 'i-tabler-crown', go: openMembership }
    return { name: '一键开门', icon: 'i-tabler-lock-open', go: wxshouquan }
  })

  const findBooks = useAction(async () => {
    const reply = await pavilionDetail(warehouseCode, { flag: 'organizeNo' })
    if (!success(reply)) return
    const pavilion = reply.data
    const allowed = !isMembersOnly(pavilion) || (await canBorrow())
    if (allowed === undefined || topPage() !== page) return
    if (pavilion) setStorage('warseAddressfind', pavilion)
    if (allowed) await openPage('/pageshome/pages/findBooks', { code: pavilion ? warehouseCode : undefined })
    else await join(pavilion!)
  })

  return { warehouseCode, usergHouse, mainButton, findBooks }
}
