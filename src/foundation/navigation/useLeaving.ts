import { wait } from '../async/wait'
import { goBack } from './back'
import { topPage, usePage } from '@/runtime/pages'

/** The way back after a save, perhaps after a delay; nothing happens when the user has left by themselves. */
export function useLeaving() {
  const page = usePage()
  return async (delay = 0) => {
    if (delay) await wait(delay)
    if (topPage() === page) await goBack({ aloneToShell: true })
  }
}
