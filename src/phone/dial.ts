import { showModal, showToast } from '@/runtime/overlays'
import { writeClipboard } from './clipboard'
import { isNative } from './platform'

/** Hands the number to the phone's dialler, where the user starts the call. At a desk it is shown. */
export async function dial(number: string) {
  if (isNative) {
    location.href = `tel:${encodeURIComponent(number.replace(/[^\d+*#]/g, ''))}`
    return
  }
  if (!(await showModal({ title: '拨打电话', content: number, confirmText: '复制号码' }))) return
  showToast((await writeClipboard(number)) ? '复制成功' : '复制失败')
}
