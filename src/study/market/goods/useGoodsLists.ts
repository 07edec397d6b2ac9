import { computed, type Ref } from 'vue'
import type { ListState } from '@/foundation/async/usePagedList'
import { getData, type Rows } from '@/foundation/request'
import { listingStatus, type Listing } from '@/shell/cards/studyListing'
import { useStudyList } from '../../common/useStudyList'
import { mapListing, type GoodsTab } from './goodsRow'

/** A tab of two lists is in the first of these states that either is in. */
const statesByRank: ListState[] = ['failed', 'loading', 'more', 'end', 'empty']

/** All four lists are loaded together, so that tabs switch without a request. */
export function useGoodsLists(tab: Readonly<Ref<GoodsTab>>, keyword: Readonly<Ref<string>>) {
  function listOf(status: number) {
    const list = useStudyList<Listing>(
      (pageNum, pageSize) =>
        getData<Rows<Listing>>(
          '/client/personalBookstore/listing/my',
          { pageNum, pageSize, status, keyword: keyword.value },
          'wutip',
        ),
      { pageSize: 30, key: ({ id }) => String(id) },
    )
    return { ...list, goods: computed(() => list.rows.value.map((listing) => mapListing(listing, status))) }
  }

  const lists = {
    selling: [listOf(listingStatus.selling)],
    sold: [listOf(listingStatus.sold)],
    off: [listOf(listingStatus.off), listOf(listingStatus.platformOff)],
  }
  const all = Object.values(lists).flat()
  const shown = computed(() => lists[tab.value])

  /** Resolves with the rows of all lists, unless one couldn't be read. */
  async function loadAllGoods(options?: { clear: boolean }) {
    await Promise.all(all.map((list) => list.reload(options)))
    if (all.some(({ state }) => state.value === 'loading' || state.value === 'failed')) return
    return all.flatMap(({ goods }) => goods.value)
  }

  return {
    rows: computed(() => shown.value.flatMap(({ goods }) => goods.value)),
    count: computed(() =>
      shown.value.reduce((sum, { rows, total }) => sum + (rows.value.length && total.value), 0),
    ),
    state: computed(() =>
      statesByRank.find((rank) => shown.value.some(({ state }) => state.value === rank))!,
    ),
    busy: computed(() => shown.value.some(({ busy }) => busy.value)),
    loadMore: () => shown.value.forEach((list) => void list.loadMore()),
    loadAllGoods,
    takeOut: (id: string) => all.forEach(({ update }) => update(id, () => undefined)),
  }
}
