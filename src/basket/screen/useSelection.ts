import { computed, ref, watch, type Ref } from 'vue'

/** Something in the basket that can be chosen. */
export interface Choice {
  id: string
  quantity: number
  /** Can be had now. What can't is only chosen to be deleted. */
  available: boolean
}

/** What the reader has ticked. Whatever leaves the basket, or can't be chosen any more, is no longer ticked. */
export function useSelection(choices: Ref<readonly Choice[]>, isEdit: Ref<boolean>) {
  const checkedArr = ref<string[]>([])
  const checked = computed(() => new Set(checkedArr.value))
  const selectable = computed(() => choices.value.filter(({ available }) => available || isEdit.value))
  const allCheck = computed(
    () => selectable.value.length > 0 && selectable.value.every(({ id }) => checked.value.has(id)),
  )
  const count = computed(() =>
    choices.value.reduce((sum, { id, quantity }) => sum + (checked.value.has(id) ? quantity : 0), 0),
  )

  watch(
    selectable,
    (now) => {
      const ids = new Set(now.map(({ id }) => id))
      if (checkedArr.value.some((id) => !ids.has(id)))
        checkedArr.value = checkedArr.value.filter((id) => ids.has(id))
    },
    { flush: 'sync' },
  )

  function toggle(id: string) {
    checkedArr.value = checked.value.has(id)
      ? checkedArr.value.filter((one) => one !== id)
      : [...checkedArr.value, id]
  }

  const allCheckFn = (on: boolean) => {
    checkedArr.value = on ? selectable.value.map(({ id }) => id) : []
  }

  return { checkedArr, checked, selectable, allCheck, count, toggle, allCheckFn }
}
