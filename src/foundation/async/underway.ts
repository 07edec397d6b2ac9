import { hideLoading, showLoading } from '@/runtime/overlays'

/** Shows that something goes on, and keeps taps from the page, when it takes longer than a moment. */
export async function underway<T>(work: Promise<T>): Promise<T> {
  const late = setTimeout(() => showLoading('加载中'), 300)
  try {
    return await work
  } finally {
    clearTimeout(late)
    hideLoading()
  }
}
