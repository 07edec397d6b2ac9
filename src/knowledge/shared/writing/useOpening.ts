import { ref } from 'vue'
import { onLoad } from '@/runtime/pages'

/**
 * Loads what a writer edits; `load` answers whether it could. The form waits for it, since saving an unloaded form
 * would overwrite the post and its visibility.
 */
export function useOpening(id: string | undefined, load: (id: string) => Promise<boolean>) {
  const state = ref<'loading' | 'failed' | 'ready'>(id ? 'loading' : 'ready')

  async function open() {
    if (!id) return
    state.value = 'loading'
    state.value = (await load(id)) ? 'ready' : 'failed'
  }
  onLoad(open)

  return { state, open }
}

export type Opening = ReturnType<typeof useOpening>
