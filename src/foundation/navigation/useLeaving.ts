import { wait } from '../async/wait'
import { entrySaved, goBack } from './back'
import { backPage, topPage, usePage } from '@/runtime/pages'

/** The way back after a save, perhaps after a delay; nothing happens when the user has left by themselves. */
export function useLeaving() {
  const page = usePage()
  return async (delay = 0, pages = 1) => {
    entrySaved(page)
    if (delay) await wait(delay)
    if (topPage() !== page) return
    if (pages === 1 || !(await backPage(pages))) await goBack()
  }
}
