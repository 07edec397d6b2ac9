import { showModal, showToast } from '@/runtime/overlays'

/** Before a pay sheet closes unpaid: true when the reader means it, who is then told that it is done. */
export async function confirmCancel() {
  const cancelled = await showModal({ title: '提示', content: '确认取消支付?' })
  if (cancelled) showToast('已取消', { duration: 2000 })
  return cancelled
}
