import { wait } from '@/foundation/async/wait'
import { showToast } from '@/runtime/overlays'
import { onPullDownRefresh, usePage } from '@/runtime/pages'

/** Pulling the page down runs `load`, which resolves with something truthy when it has succeeded. */
export function usePullToRefresh(load: () => Promise<unknown>) {
  const page = usePage()
  page.pullDown = true
  onPullDownRefresh(async () => {
    const [loaded] = await Promise.all([load(), wait(2000)])
    if (loaded && page.visible) showToast('刷新成功', { duration: 1000 })
  })
}
