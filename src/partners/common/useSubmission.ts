import { computed, ref } from 'vue'
import { useAction } from '@/foundation/async/useAction'
import { success, type Reply } from '@/foundation/request'

/** Sends something once: a failure allows another try, a success keeps it busy for the rest of the page's life. */
export function useSubmission<T>(
  send: () => Promise<Reply<T> | undefined> | undefined,
  leave: (reply: Reply<T>) => unknown,
) {
  const sent = ref(false)
  const submit = useAction(async () => {
    if (sent.value) return
    const reply = await send()
    if (!success(reply)) return
    sent.value = true
    await leave(reply)
  })
  return { submit, busy: computed(() => submit.busy.value || sent.value) }
}
