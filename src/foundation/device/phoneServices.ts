import { dial } from '@/phone/dial'
import { downloadFile, openFile } from '@/phone/files'
import { networkType } from '@/phone/network'
import { getStorage } from '@/phone/storage'
import { hideLoading, showToast } from '@/runtime/overlays'
import { authorization, getData } from '../request'
import { settings } from '../settings'
import { withPermission } from './withPermission'

/** Dials a number; without one, the service hotline. */
export async function phonelian(number?: string | number | null) {
  if (await withPermission('phone')) dial(String(number || settings.hotline))
}

/** 1 when online; otherwise shows a toast. */
export async function network(): Promise<1 | undefined> {
  if ((await networkType()) !== 'none') return 1
  showToast('请检查您的网络', { duration: 3000 })
}

/** Downloads a spreadsheet that the server makes, and shows it. */
export async function daochuYL(path: string, kind?: '报名信息' | '盘点报告'): Promise<boolean> {
  const { status, path: file } = await downloadFile({
    url: settings.api + path,
    name: `${kind || '借阅统计'}.xlsx`,
    retries: 1,
    headers: {
      cookie: `sid=${getStorage('sid') ?? ''}`,
      'content-type': 'application/x-www-form-urlencoded',
      ...authorization(),
    },
  })
  hideLoading()
  if (status !== 200 || !file) {
    showToast('下载失败，请稍后重试', { mask: true })
    return false
  }
  showToast('下载成功', { duration: 3000, mask: true })
  return openFile(file)
}

/** Has the server text the cabinet's keepers that the lock's battery is low. */
export const sendLowPowerTip = (latticeCode: string) =>
  getData('/client/bookSmartLock/smartLockBatteryLowSmsNotify', { latticeCode })

/** For doors that only the mini-program can open. */
export const wxshouquan = () => showToast('请前往Pagora小程序进行开门流程', { duration: 1000 })
