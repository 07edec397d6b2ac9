import '@vant/touch-emulator'
import { showSentMessages } from './notifications'

/** At a desk the mouse swipes like a finger, and what the local server sends to phones is shown. */
export function startDesk() {
  // A test presses what it wants without a banner in its way.
  if (import.meta.env.DEV && !navigator.webdriver) showSentMessages()
}
