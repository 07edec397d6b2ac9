import { ref } from 'vue'
import { every, onShow } from '@/runtime/pages'

/**
 * The current time for count-downs, renewed every second while the page is visible. It is read from the clock, not
 * counted: timers stand still while the app is in the background.
 */
export function useNow() {
  const now = ref(Date.now())
  const tick = () => (now.value = Date.now())
  every(1000, tick)
  onShow(tick)
  return now
}
