import { computed, reactive } from 'vue'
import { post, success } from '@/foundation/request'
import { store } from '@/foundation/store'
import { getStorage } from '@/phone/storage'
import { showModal, showToast } from '@/runtime/overlays'
import { openPage } from '@/runtime/pages'
import type { QueryInput } from '@/runtime/routeTable'
import {
  cardKinds,
  isReadingList,
  type CardKind,
  type CardKindName,
  type ListPlace,
  type MenuReport,
  type Post,
  type Rows,
} from './knowledgeCards'

interface Host<Row> {
  singleRefresh: (index: number) => void
  bookReviewLike?: (report: MenuReport) => void
  update?: (rows: Row[]) => void
}

/** What the cards of one list can do. */
export function useKnowledgeCards<Row extends Post>(
  name: CardKindName,
  given: () => Rows<Row> | undefined,
  place: ListPlace,
  host: Host<Row>,
) {
  const kind: CardKind = cardKinds[name]
  // Wrap the page's own row objects, so that changes render even if the page holds them in a shallow ref.
  const rows = computed(() => {
    const list = given() ?? []
    const isLoading = list[0] === 1
    return isLoading ? [] : (list as readonly Row[]).filter(Boolean).map((row) => reactive(row) as Row)
  })
  const userId = computed(() => (store.loginStatus ? getStorage('userId') : undefined))

  const byPosition = () => Number(place.knowIndex ?? 0) === -1
  const indexOf = (row: Row) => (byPosition() ? rows.value.indexOf(row) : Number(place.knowIndex ?? 0))

  return {
    kind,
    get rows() {
      return rows.value
    },
    get from() {
      return place.from ?? ''
    },
    isOwn: (row: Row) =>
      !!kind.owner && place.from === kind.owner.from && !!row.userId && row.userId === userId.value,
    canShare: (row: Row & { listType?: unknown }) =>
      place.from !== 'home' && !isReadingList(row) && !!kind.poster,

    /** Tells a page that keeps its rows which one is about to be opened. */
    handOver(row: Row) {
      if (place.isKnow) host.singleRefresh(indexOf(row))
    },

    open(row: Row, query: QueryInput = { [kind.page[1]]: row.id }) {
      this.handOver(row)
      return openPage(kind.page[0], query)
    },

    toggle(row: Row) {
      if (place.isKnow && !(kind.owner?.byIndex && byPosition())) {
        host.bookReviewLike?.({ name: 'show', knowIndex: indexOf(row) })
        return
      }
      row.show = !row.show
      host.update?.([...rows.value])
    },

    edit(row: Row) {
      void openPage(kind.owner!.writer, { id: row.id })
      this.toggle(row)
    },

    async remove(row: Row) {
      const { delete: path, question } = kind.owner!
      this.toggle(row)
      if (!(await showModal(question))) return
      if (!success(await post(path + encodeURIComponent(row.id), { ids: row.id }))) return
      showToast('操作成功')
      host.update?.(rows.value.filter(({ id }) => id !== row.id))
    },
  }
}

export type KnowledgeCards<Row extends Post> = ReturnType<typeof useKnowledgeCards<Row>>
