import type Sortable from 'sortablejs'
import { onBeforeUnmount, onMounted, type Ref } from 'vue'

/**
 * Lets the children of `list` be dragged by `handle`, with a finger or the mouse. The handle needs `touch-none`.
 * `reorder` hears the new order when a drag ends, and the template draws it.
 */
export function useSortable<Item>(
  list: Readonly<Ref<HTMLElement | null>>,
  handle: string,
  items: () => readonly Item[],
  reorder: (items: Item[]) => void,
) {
  let sortable: Sortable | undefined

  onMounted(async () => {
    const { default: Library } = await import('sortablejs')
    const element = list.value
    if (!element) return
    // A drag is neither a pull to refresh nor a swipe back.
    element.dataset.noTouchSimulate = ''
    element.addEventListener('touchstart', keepFromPage, { passive: true })
    sortable = Library.create(element, {
      handle,
      animation: 200,
      // The browser's own drag and drop needs a long press on phones.
      forceFallback: true,
      fallbackTolerance: 4,
      ghostClass: 'invisible',
      fallbackClass: 'shadow-float',
      scrollSensitivity: 100,
      onStart: ({ item }) => alignCopy(Library.ghost, item),
      onEnd,
    })
  })
  onBeforeUnmount(() => sortable?.destroy())

  function keepFromPage(event: TouchEvent) {
    if ((event.target as Element).closest(handle)) event.stopPropagation()
  }

  function onEnd({ item, from, oldIndex = 0, newIndex = oldIndex }: Sortable.SortableEvent) {
    if (oldIndex === newIndex) return
    // Vue must find the elements where it left them.
    const others = [...from.children].filter((child) => child !== item)
    if (oldIndex) others[oldIndex - 1]?.after(item)
    else others[0]?.before(item)
    const order = [...items()]
    order.splice(newIndex, 0, ...order.splice(oldIndex, 1))
    reorder(order)
  }
}

/** The floating copy is placed in window coordinates, but at a desk the page is a column in the window's middle. */
function alignCopy(copy: HTMLElement | null, item: HTMLElement) {
  if (!copy) return
  const [is, wanted] = [copy.getBoundingClientRect(), item.getBoundingClientRect()]
  copy.style.margin = `${wanted.top - is.top}px 0 0 ${wanted.left - is.left}px`
}
