import { getCurrentInstance, onErrorCaptured } from 'vue'

// Vue names the failing phase in development builds and gives only its number in production.
const rendering = /^(setup function|render function|component update)$|#runtime-(0|1|15)$/

/**
 * Error boundary: calls `fallback` when a direct child can't be rendered and would stay blank or frozen. Errors in
 * deeper components and in event handlers leave the child usable, so they only propagate.
 */
export function onChildBroken(fallback: () => void) {
  const self = getCurrentInstance()
  onErrorCaptured((_error, instance, phase) => {
    if (instance?.$.parent === self && (!instance.$.isMounted || rendering.test(phase))) fallback()
  })
}
