import { computed, ref, shallowReactive } from 'vue'
import { latest } from '@/foundation/async/latest'
import { usePagedList } from '@/foundation/async/usePagedList'
import { getData } from '@/foundation/request'
import { rowsOf } from '@/foundation/request/rowsOf'
import { bookShareSellItemsQueryByUser, copyLists, type SharedCopy, type SoldCopy } from '../sharedCopy'
import { dealStates, dealTypes, itemSources, queryUnQualified, type UnQualified } from '../unQualified'

/** What became of the books of a checked share order, in five lists by their place in `copyLists`. */
export function useOutcome(shareId: string) {
  const lists = shallowReactive({
    shared: [] as SharedCopy[],
    offShelf: [] as UnQualified[],
    donated: [] as UnQualified[],
    cancelBook: [] as UnQualified[],
  })
  const sold = usePagedList<SoldCopy>((pageNum) => bookShareSellItemsQueryByUser(pageNum, shareId))
  const state = ref<'loading' | 'failed' | 'ready'>('loading')
  const newest = latest()

  /** A list that can't be read keeps its rows, and takes no other with it. */
  async function load() {
    if (state.value === 'failed') state.value = 'loading'
    const answers = await newest(
      Promise.all([
        getData<SharedCopy[]>('/client/bookShare/bookShareItems', { shareId }).then(rowsOf),
        queryUnQualified({ shareId, itemSource: itemSources.offShelf }).then(rowsOf),
        queryUnQualified({ shareId, dealStatus: dealStates.done, dealType: dealTypes.donate }).then(rowsOf),
        queryUnQualified({ itemSource: itemSources.rejected, shareId }).then(rowsOf),
        sold.reload().then(() => sold.state.value !== 'failed'),
      ]),
    )
    if (!answers) return
    const [
      shared = lists.shared,
      offShelf = lists.offShelf,
      donated = lists.donated,
      cancelBook = lists.cancelBook,
    ] = answers
    Object.assign(lists, { shared, offShelf, donated, cancelBook })
    tabs.value = offered()
    state.value = answers.every(Boolean) ? 'ready' : 'failed'
  }

  const offered = () =>
    [
      { list: copyLists.shared, name: '共享中', rows: lists.shared },
      { list: copyLists.sold, name: '卖出', rows: sold.rows.value },
      { list: copyLists.offShelf, name: '下架', rows: lists.offShelf },
      { list: copyLists.donated, name: '捐赠', rows: lists.donated },
      { list: copyLists.toHandle, name: '不合格', rows: lists.cancelBook },
    ].flatMap(({ list, name, rows }) => (rows.length ? [{ list, name }] : []))

  /** The lists that have rows. */
  const tabs = ref<{ list: number; name: string }[]>([])
  const chosen = ref<number>()
  /** The list that was tapped, as long as it has rows; else the first that has. */
  const tabActiveIndex = computed(
    () => (tabs.value.find(({ list }) => list === chosen.value) ?? tabs.value[0])?.list,
  )
  const clickTab = (list: number) => (chosen.value = list)

  return { lists, sold, state, load, tabs, tabActiveIndex, clickTab }
}

export type Outcome = ReturnType<typeof useOutcome>
