import { useAction } from '@/foundation/async/useAction'
import { showToast } from '@/runtime/overlays'
import { messageOf } from '../../directRequest'

/** Runs a page's changes one at a time; what one of them throws becomes a toast. */
export function useChange() {
  const change = useAction(async (work: () => Promise<unknown>) => {
    try {
      await work()
    } catch (error) {
      showToast(messageOf(error))
    }
  })
  return { change, busy: change.busy }
}
