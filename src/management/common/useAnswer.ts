import { ref, shallowRef } from 'vue'
import { latest } from '@/foundation/async/latest'
import { success, type Reply } from '@/foundation/request'

/**
 * One record, figure or list about a pavilion or an order, which `key` names. A failed reload keeps what was there, but
 * nothing of one key is ever held or taken for another: an action on its rows would go to the wrong shelves.
 */
export function useAnswer<T>(ask: (key: string) => Promise<Reply<T> | undefined>) {
  const data = shallowRef<T | null>()
  const state = ref<'loading' | 'loaded' | 'failed'>('loading')
  const newest = latest()
  let heldFor = ''

  /** Without a key it asks for the same one again. Gives nothing when it failed or a newer load has begun. */
  async function load(key = heldFor) {
    if (key !== heldFor) data.value = undefined
    if (data.value === undefined) state.value = 'loading'
    heldFor = key
    const answer = await newest(ask(key).then((reply) => ({ reply })))
    if (!answer) return
    if (success(answer.reply)) data.value = answer.reply.data ?? null
    state.value = success(answer.reply) ? 'loaded' : 'failed'
    return success(answer.reply) ? data.value : undefined
  }

  return { data, state, load }
}
