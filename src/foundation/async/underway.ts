import { hasToastSince, hideLoading, showLoading } from '@/runtime/overlays'
import { topPage } from '@/runtime/pages'

/** Awaits `work` and shows the loading overlay only if it takes over 300 ms, so that fast responses don't flash it. */
export async function underway<T>(work: Promise<T>, text = '加载中'): Promise<T> {
  const page = topPage()
  const start = Date.now()
  let late = setTimeout(cover, 300)

  function cover() {
    if (topPage() !== page) return
    // One of several requests was refused: the reason can be read first.
    if (hasToastSince(start)) late = setTimeout(cover, 300)
    else showLoading(text)
  }

  try {
    return await work
  } finally {
    clearTimeout(late)
    // The page that is open now may be loading, too.
    if (topPage() === page) hideLoading()
  }
}
