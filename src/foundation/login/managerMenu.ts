import { getStorage, setStorage } from '@/phone/storage'
import { showToast } from '@/runtime/overlays'
import { parseJson } from '../format/json'
import { post, success } from '../request'
import { rowsIn, rowsOf } from '../request/rowsOf'

/** One management function that an account may use. */
export interface OperateEntry {
  operateCode: string | number
  operateName?: string | null
}

export interface UserMenu {
  menuCode?: string | number
  managerMenuOperationList?: OperateEntry[] | null
}

const managerMenu = '9901'

/** Stores the operations of the manager menu. False, after a toast, when there is none. */
export async function loadManagerMenu() {
  const reply = await post<UserMenu[]>('/client/applet/user/userMenu')
  if (!success(reply)) return false
  const menu = rowsOf(reply)?.find(({ menuCode }) => String(menuCode) === managerMenu)
  if (menu) setStorage('managerMenuOperationList', JSON.stringify(menu.managerMenuOperationList ?? []))
  else showToast('暂无书阁管理权限，请联系管理员', { duration: 2000 })
  return !!menu
}

/** The stored operations; none when they are missing or can't be read. */
export function managerOperations(): OperateEntry[] {
  const stored = getStorage('managerMenuOperationList')
  const operations = typeof stored === 'string' ? parseJson(stored) : stored
  return Array.isArray(operations) ? rowsIn<OperateEntry>(operations) : []
}

/** Whether the manager menu allows the user an operation. */
export const hasManagerPermission = (operateCode: string | number) =>
  managerOperations().some((entry) => String(entry.operateCode) === String(operateCode))
