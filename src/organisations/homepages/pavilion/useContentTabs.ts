import { computed, ref } from 'vue'
import { circleTabs, feedTabs, type FeedTab } from '@/shell/feed/feedTabs'
import { feedTypes } from '@/shell/feed/homeWaterfall'
import { useFeed } from '@/shell/feed/useFeed'
import { usePavilionBooks } from './usePavilionBooks'
import type { PavilionStanding } from './useStanding'

export const tabKinds = ['books', 'activities', 'circle'] as const
type TabKind = (typeof tabKinds)[number]

const activities: FeedTab = { ...feedTabs.tab3, inPavilion: true }
const circle = circleTabs.map((key): FeedTab => ({
  ...feedTabs[key],
  inPavilion: true,
  // "全部" of the posts alone.
  ...(key === 'tab8' && {
    word: feedTabs.tab1.word,
    dropped: [feedTypes.activity, feedTypes.title, feedTypes.highlight],
  }),
}))

/** The three tabs of a pavilion's home and their lists. */
export function useContentTabs(code: () => string | undefined, standing: PavilionStanding) {
  const kind = ref<TabKind>('books')
  /** The chosen kind of posts. */
  const posts = ref(0)
  const filter = computed(() => (kind.value === 'circle' ? circle[posts.value]! : activities))
  const books = usePavilionBooks(code)
  const feed = useFeed(
    () => filter.value,
    () => (kind.value === 'circle' ? standing.circleScope.value : { warehouseCode: code() }),
  )
  const circleOpen = computed(() => standing.circleState.value === 'known' && standing.isCircleMember.value)
  let feedShown = false

  /** A circle's posts are only asked for when it is known whose they are and that the reader may see them. */
  function restartFeed({ clear = false } = {}) {
    const wanted = kind.value === 'activities' || (kind.value === 'circle' && circleOpen.value)
    if (wanted) void feed.reload({ clear: clear || !feedShown })
    feedShown = wanted
  }

  function clickTab(next: TabKind) {
    if (next === kind.value) return
    kind.value = next
    posts.value = 0
    if (next === 'books') void books.restart()
    restartFeed({ clear: true })
  }

  function switchTab(index: number) {
    posts.value = index
    restartFeed({ clear: true })
  }

  return { kind, posts, filter, books, feed, circleOpen, restartFeed, clickTab, switchTab }
}

export type ContentTabs = ReturnType<typeof useContentTabs>
