import { computed, ref } from 'vue'
import { getData, isLost, success, type Reply } from '@/foundation/request'
import { rowsIn } from '@/foundation/request/rowsOf'
import type { Sparse } from '@/foundation/records/sparse'
import { showToast } from '@/runtime/overlays'
import type { CheckChanges, CheckLists, QualifiedRow, UnqualifiedRow } from './checkRows'
import { rowList } from './rowList'

/** The two lists of a check and their exchange with the server. `shareId` is empty until there is an order. */
export function useCheckLists(shareId: () => string) {
  const qualifiedList = rowList<QualifiedRow>(({ categoryId }) => categoryId)
  const unqualifiedList = rowList<UnqualifiedRow>(({ qualifiedImg }) => qualifiedImg)

  const rows = computed<CheckLists>(() => ({
    qualifieds: qualifiedList.lines.map(({ row }) => row),
    unqualified: unqualifiedList.lines.map(({ row }) => row),
  }))

  const turns = ref(0)
  let queue: Promise<unknown> = Promise.resolve()

  /** Runs `work` when all earlier work has ended. Everything that reloads or saves rows takes its turn here. */
  function inTurn<T>(work: () => Promise<T>) {
    turns.value++
    const done = queue.then(work).finally(() => turns.value--)
    queue = done.catch(() => {})
    return done
  }

  /** False when the rows could not be read. */
  async function reload() {
    const reply = await getData<Sparse<CheckLists>>('/client/applet/bookShare/detailItemWithQualified', {
      shareId: shareId(),
    })
    if (!success(reply)) return false
    // After a save, a reply without lists doesn't mean that the rows are gone.
    if (!reply.data && qualifiedList.awaitsMerge()) {
      showToast('加载失败，请重试')
      return false
    }
    qualifiedList.merge(rowsIn(reply.data?.qualifieds).filter(({ id }) => id))
    unqualifiedList.merge(rowsIn(reply.data?.unqualified))
    return true
  }

  /** Learns what the last save has stored, if that isn't known yet. False when it can't be read now. */
  const catchUp = async () => !shareId() || !qualifiedList.awaitsMerge() || reload()

  /** Sends the lists through `request`, perhaps without one qualified row. Nothing when it could not be sent. */
  const writing = ref(false)
  async function write<T>(request: (changes: CheckChanges) => Promise<Reply<T>>, without?: number) {
    if (!(await catchUp())) return
    const [good, bad] = [qualifiedList.send(without), unqualifiedList.send()]
    writing.value = true
    const reply = await request({
      qualifieds: good.rows,
      unqualified: bad.rows,
      deleteQualifiedItemsIds: good.deletedIds.join(','),
      deleteUnQualifiedItemIds: bad.deletedIds.join(','),
    })
    writing.value = false
    for (const sent of [good, bad]) {
      if (success(reply)) sent.confirm()
      else if (!isLost(reply)) sent.withdraw()
    }
    return reply
  }

  return {
    qualifiedList,
    unqualifiedList,
    rows,
    working: computed(() => turns.value > 0),
    inTurn,
    reload,
    catchUp,
    write,
    writing,
  }
}
