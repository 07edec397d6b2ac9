import { computed, reactive, ref } from 'vue'
import { getBookClass, type BookClass, type BookFilter } from '@/foundation/records/bookQueries'
import { latest } from '@/foundation/async/latest'
import { useAction } from '@/foundation/async/useAction'

/** Stands before the classes of the first level; it has no id and no classes below it. */
const bestSellers: BookClass = { id: '', parentId: '', classification: '畅销书' }

/**
 * The three levels of book classes, of which one is shown at a time. `changed` runs when other titles are wanted;
 * `deeper` tells whether a class of the first level leads on to those below it.
 */
export function useBookClasses(changed: () => unknown, deeper: () => boolean) {
  /** The shown level, from 0. */
  const level = ref(0)
  const levels = reactive<BookClass[][]>([[], [], []])
  /** The chosen class of each level; -1 for "全部". */
  const chosen = reactive([-1, -1, -1])
  const newest = latest()

  /** What is chosen counts down to the shown level. */
  const classAt = (at: number) => (at <= level.value ? levels[at]![chosen[at]!] : undefined)
  const filter = computed<BookFilter>(() => ({
    class1: classAt(0)?.id,
    class2: classAt(1)?.id,
    class3: classAt(2)?.id,
  }))
  const bestSelling = computed(() => chosen[0] === 0)
  /** The chosen classes above the shown level. */
  const path = computed(() => [0, 1].flatMap((at) => (at < level.value && classAt(at)) || []))

  const load = useAction(async () => {
    if (levels[0]!.length) return
    const reply = await getBookClass()
    if (reply.data?.length) levels[0] = [bestSellers, ...reply.data]
  })

  async function choose(index: number, isOther: boolean) {
    const at = level.value
    newest.drop()
    chosen.fill(-1, at + 1)
    if (isOther || index < 0) void changed()
    void load()
    const id = levels[at]![index]?.id
    if (!id || at === 2 || (at === 0 && !deeper())) return
    const reply = await newest(getBookClass(id))
    if (!reply?.data?.length) return
    levels[at + 1] = reply.data
    level.value = at + 1
  }

  /** Goes back to a level, whose class stays chosen. */
  function goTo(at: number) {
    newest.drop()
    level.value = at
    void changed()
  }

  return { level, levels, chosen, filter, bestSelling, path, load, choose, goTo }
}
