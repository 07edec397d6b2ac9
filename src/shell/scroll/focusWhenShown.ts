import { nextTick, watch, type Ref } from 'vue'

/** Focuses a dialog's input each time the dialog opens. */
export function focusWhenShown(field: Readonly<Ref<HTMLElement | null>>, shown: () => boolean | undefined) {
  watch(
    shown,
    async (showing) => {
      // Until then the dialog is still hidden.
      await nextTick()
      if (showing) field.value?.focus()
    },
    { immediate: true },
  )
}
