import { getCurrentInstance, onErrorCaptured } from 'vue'

// Vue names the failing phase in development builds and gives only its number in production.
const rendering =
  /^(setup function|render function|component update|async component loader)$|#runtime-(0|1|13|15)$/

/**
 * Error boundary: calls `fallback` when a direct child can't be rendered and would stay blank or frozen. Errors in
 * deeper components and in event handlers leave the child usable, so they only propagate.
 */
export function onChildBroken(fallback: () => void) {
  const self = getCurrentInstance()
  onErrorCaptured((_error, instance, phase) => {
    if (!instance) return
    // A lazily loaded child stands inside a wrapper.
    const { parent, isMounted } = instance.$
    const isChild =
      parent === self || (parent?.type.name === 'AsyncComponentWrapper' && parent.parent === self)
    if (isChild && (!isMounted || rendering.test(phase))) fallback()
  })
}
