import { writeClipboard } from '@/phone/clipboard'
import { showToast } from '@/runtime/overlays'

/** Copies a text and says so, since the phone itself doesn't. */
export async function copyText(text: string | number | null | undefined, done = '复制成功') {
  if (text) showToast((await writeClipboard(String(text))) ? done : '复制失败')
}
