import { getCurrentInstance, watch } from 'vue'
import { appInFront } from './appEvents'
import { topPage, type Page } from './openPages'

/** Who waits for an answer: a person who has tapped, a page that fills itself, or nobody. */
export interface Asker {
  readonly kind: 'person' | 'page' | 'nobody'
  readonly page?: Page
}

let current: Asker | undefined
/** Somebody has tapped on the page since it came into sight. */
let tapped = false

export function noteTaps() {
  const note = () => {
    tapped = true
    current = undefined
  }
  addEventListener('click', note, { capture: true, passive: true })
  watch([topPage, appInFront], () => (tapped = false), { flush: 'sync' })
}

/**
 * Who waits for what is asked now. After a tap that is the person, also through timers, dialogs and what the phone
 * itself shows. What a component asks as it appears fills the page: it doesn't answer the tap that has shown it.
 */
export function asker(): Asker {
  const page = topPage()
  if (current?.kind === 'nobody') return current
  if (getCurrentInstance() || (current && current.page !== page)) return { kind: 'page', page }
  return current ?? { kind: tapped ? 'person' : 'page', page }
}

/** Says who waits for what `work` asks, where taps can't tell: the counters that one renews concern nobody. */
export function askedBy<T>(kind: Asker['kind'], work: () => T): T {
  const outer = current
  current = { kind, page: topPage() }
  try {
    return work()
  } finally {
    current = outer
  }
}

/** What follows an answer is asked by whoever had waited for it. */
export function goOnFor(own: Asker) {
  current = own
  // The code that awaits the answer runs before any timer.
  setTimeout(() => current === own && (current = undefined))
}
