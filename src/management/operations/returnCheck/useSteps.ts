import { ref } from 'vue'

/** A button of a check page's bar. */
export interface Step {
  name: string
  run: () => unknown
  primary?: boolean
}

/** Runs one step at a time; `current` names the one under way. */
export function useSteps() {
  const current = ref<string>()
  async function press({ name, run }: Step) {
    if (current.value) return
    current.value = name
    try {
      await run()
    } finally {
      current.value = undefined
    }
  }
  return { current, press }
}
