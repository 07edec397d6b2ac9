import { getData, post, success } from '@/foundation/request'
import { rowsOf } from '@/foundation/request/rowsOf'
import { setStorage } from '@/phone/storage'
import { showToast } from '@/runtime/overlays'

export interface ManagerAccount {
  name?: string | null
  /** The pavilion's six-digit membership discount code. */
  vipDiscountCode?: string | null
  belongWarehouseCode?: string | null
}

export interface UserMenu {
  menuCode?: string | number
  managerMenuOperationList?: { operateCode: string; operateName: string }[] | null
}

/** The pavilions that an account manages: "-1" (all) as soon as one entry says so. */
export function managedCodes(codes?: string | null) {
  const text = String(codes ?? '')
  return text.split(',').some((code) => code.trim() === '-1') ? '-1' : text
}

export async function queryManagerAccount() {
  const reply = await getData<ManagerAccount>('/client/applet/user/queryManagerAccountByLoginUser')
  return success(reply) ? (reply.data ?? {}) : undefined
}

export function keepManagerAccount({ name, vipDiscountCode, belongWarehouseCode }: ManagerAccount) {
  setStorage('name', name ?? '')
  setStorage('vipDiscountCode', vipDiscountCode ?? '')
  setStorage('belongWarehouseCode', managedCodes(belongWarehouseCode))
}

/** Stores the operations of the manager menu. False, after a toast, when there is none. */
export async function loadManagerMenu() {
  const reply = await post<UserMenu[]>('/client/applet/user/userMenu')
  if (!reply) return false
  const menu = rowsOf(reply)?.find(({ menuCode }) => String(menuCode) === '9901')
  if (menu) setStorage('managerMenuOperationList', JSON.stringify(menu.managerMenuOperationList ?? []))
  else showToast('暂无书阁管理权限，请联系管理员', { duration: 2000 })
  return !!menu
}
