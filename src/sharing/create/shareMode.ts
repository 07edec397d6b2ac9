import { showToast } from '@/runtime/overlays'
import { bookLimits } from '../shared/bookShare'

/** The wording of the two entries, sharing and resale. */
export function shareMode(given?: string) {
  const isResale = given === 'resaleBooks'
  const verb = isResale ? '转卖' : '共享'
  const tellLimit = (bound: 'min' | 'max', per: '一单' | '一次') =>
    showToast(`${per}${bound === 'min' ? '最少需' : '最多可'}${verb}${bookLimits[bound]}本`, {
      duration: 3000,
    })
  return { isResale, verb, tellLimit, fromtype: isResale ? given : '', title: `${verb}图书` }
}

/** Commits the field that is being edited: iOS leaves it focused when a button is tapped. */
export const leaveField = () => (document.activeElement as HTMLElement | null)?.blur()
