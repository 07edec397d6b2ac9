import { takeStorage, removeStorage } from '@/phone/storage'
import { onPullDownRefresh, onReachBottom } from '@/runtime/pages'
import { wait } from '@/foundation/async/wait'
import { shellTabs } from '@/foundation/navigation/back'
import type { useShellHomeData } from './useShellHomeData'
import type { useTabs } from './useTabs'

/** What the shell needs of the feed on the home tab. */
interface HomeFeed {
  /** Starts again on "全部". */
  restart(): unknown
  /** Tries again what has failed. */
  retry(): unknown
  loadMore(): unknown
}

type Tabs = ReturnType<typeof useTabs>
type Data = ReturnType<typeof useShellHomeData>

/** Keeps the shown tab up to date: when it is chosen, when the shell comes back, when the user pulls or scrolls. */
export function useShellRefresh(
  { state, contents, home, initShown }: Tabs,
  { homeData, getHomeData, getNewShareData }: Data,
  feed: () => HomeFeed | null | undefined,
) {
  /** After the home data has been loaded once, the home tab renews its own blocks only. */
  const refreshHome = () => getHomeData(homeData.recommend.length ? 'blocks' : 'all')

  function refreshChosen() {
    if (state.value === shellTabs.home) return refreshHome()
    if (state.value === shellTabs.bookCity) getHomeData('all')
    initShown()
  }

  /** Runs when the shell is shown. `preferential` forces a reload of the newest shared titles. */
  function refreshShown(preferential: boolean) {
    if (state.value === shellTabs.home) {
      if (takeStorage('refreshWaterfall')) feed()?.restart()
      else feed()?.retry()
      if (takeStorage('homeRefresh')) getHomeData('all')
      else refreshHome()
      return
    }
    initShown()
    const hasShares = homeData.newShare.some((column) => column.length)
    if (state.value === shellTabs.bookCity && (preferential || !hasShares)) void getNewShareData(true)
  }

  onPullDownRefresh(() => {
    if (state.value === shellTabs.home) {
      getHomeData('all')
      home()?.createbegin()
      feed()?.restart()
      removeStorage('homeRefresh')
    } else if (state.value !== shellTabs.mall) initShown()
    return wait(1000)
  })

  onReachBottom(() => {
    if (state.value === shellTabs.home) feed()?.loadMore()
    if (state.value === shellTabs.bookCity && (contents.bookCityIndex?.pageNum ?? 0) > 1)
      contents.bookCityIndex?.billboard()
    if (state.value === shellTabs.mall) contents.mallList?.loadMore()
  })

  return { refreshChosen, refreshShown }
}
