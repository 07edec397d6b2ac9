import { computed, ref, type Ref } from 'vue'
import { useAction } from '@/foundation/async/useAction'
import { getData, postJson } from '@/foundation/request'
import { rowsOf } from '@/foundation/request/rowsOf'

/** The user's flag that the rule need not come up again. */
const remindCode = '001001'

/** The notice that says where on a book its label goes. It waits while the label settings are open. */
export function useLabellingRule(settings: { isOpen: Ref<boolean> }) {
  const wanted = ref(false)
  const isOpen = computed(() => wanted.value && !settings.isOpen.value)
  const offersTick = ref(false)
  const ticked = ref(false)

  function open(withTick = false) {
    offersTick.value = withTick
    wanted.value = true
  }

  async function openIfDue() {
    const path = '/client/applet/userRemindFunction/query'
    const flags = rowsOf(await getData<{ remindCode?: string | number | null }[]>(path, { remindCode }))
    if (flags && !flags.some((flag) => Number(flag.remindCode) === Number(remindCode))) open(true)
  }

  const acknowledge = useAction(async () => {
    if (ticked.value) await postJson('/client/applet/userRemindFunction/add', { remindCode })
    wanted.value = ticked.value = false
  })

  return { isOpen, offersTick, ticked, open, openIfDue, acknowledge }
}

export type LabellingRule = ReturnType<typeof useLabellingRule>
