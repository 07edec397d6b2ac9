import { computed, ref } from 'vue'
import { useAction } from '@/foundation/async/useAction'

/** A button of a check page's bar. */
export interface Step {
  name: string
  run: () => unknown
  primary?: boolean
}

/** Runs one step at a time; `current` names the one under way. */
export function useSteps() {
  const last = ref<string>()
  const press = useAction(({ name, run }: Step) => {
    last.value = name
    return run()
  })
  const current = computed(() => (press.busy.value ? last.value : undefined))
  return { current, press }
}
