import { watchEffect } from 'vue'
import { keepAwake } from '@/phone/system'
import { usePage } from '@/runtime/pages'

/** Counted, because one page may show its code before the page it replaces has let go. */
let holders = 0

/** Keeps the screen on while the calling component's page is visible. */
export function useScreenAwake() {
  const page = usePage()
  watchEffect((onCleanup) => {
    if (!page.visible) return
    if (++holders === 1) void keepAwake(true)
    onCleanup(() => --holders === 0 && void keepAwake(false))
  })
}
