// What the shell shows of the features above it. Each is loaded when it is first placed.
import { defineAsyncComponent, type Component } from 'vue'
import { whenShown } from '../popups/whenShown'

/** A tab's component, checked against what the shell calls on it. */
const content =
  <Exposed>() =>
  <Content extends Component & (new (...given: never) => Exposed)>(
    loader: () => Promise<{ default: Content }>,
  ) =>
    defineAsyncComponent<Content>(loader)

export const HomeIndex = content<HomeContent>()(() => import('@/discovery/home/homeIndex.vue'))
export const BookCityIndex = content<BookCityContent>()(
  () => import('@/discovery/bookCity/bookCityIndex.vue'),
)
export const MallList = content<MallContent>()(() => import('@/points/mall/mallList.vue'))
export const BookBasketIndex = content<TabContent>()(() => import('@/basket/screen/bookBasketIndex.vue'))
export const MyIndex = content<MeContent>()(() => import('@/account/me/myIndex.vue'))

export const GlobalAudio = defineAsyncComponent(() => import('@/clockin/listening/globalAudio.vue'))
export const JoinChatgroup = defineAsyncComponent(() => import('@/sharecards/widgets/joinChatgroup.vue'))
export const PointsGetdialog = whenShown(() => import('@/points/shared/pointsGetdialog.vue'))
export const ReadingBenefitWelcome = defineAsyncComponent(
  () => import('@/campaigns/shared/readingBenefitWelcome.vue'),
)

/** The payment sheet and the posters that the shell's cards open. */
export const CardPay = defineAsyncComponent(() => import('@/payment/sheets/cardPay.vue'))
export const posters = {
  drawNote: () => import('@/sharecards/drawNote.vue'),
  drawGoodbook: () => import('@/sharecards/drawGoodbook.vue'),
  noteReadShare: () => import('@/sharecards/noteReadShare.vue'),
  shuDanShare: () => import('@/sharecards/shuDanShare.vue'),
  shuzhaiShare: () => import('@/sharecards/shuzhaiShare.vue'),
}
export type PosterName = keyof typeof posters

interface TabContent {
  /** Brings the content up to date without emptying it first. */
  init(): unknown
}

/** It has no `init`: the shell reloads its blocks one by one. */
export interface HomeContent {
  loadMessageUnread(): unknown
  /** Reloads all its blocks. */
  clearTouchStart6(): unknown
  getWarehouseList(): unknown
  getBorrowing(): unknown
  /** Stops its repeating timers. */
  clearInter(): unknown
  /** Reloads the ticker of the day's activities. */
  createbegin(): unknown
}

interface BookCityContent extends TabContent {
  /** Loads the next page of its category list, whose number is `pageNum`. */
  billboard(): unknown
  readonly pageNum: number
}

interface MallContent extends TabContent {
  loadMore(): unknown
}

export interface MeContent extends TabContent {
  /** Its honorary-title card, or its points-level card, is open: a share shows the picture of that card. */
  readonly titleshow: boolean
  readonly shareshow: boolean
  readonly titleShare1?: { posterImg: string } | null
  readonly rankShare1?: { posterImg: string } | null
}

/**
 * A tab's content is created when first shown and then kept alive with its state and scroll position. The shell calls
 * its `init` whenever the tab is shown or tapped again, and forwards page events through these methods.
 */
export interface TabContents {
  homeIndex: HomeContent
  bookCityIndex: BookCityContent
  mallList: MallContent
  bookBasketIndex: TabContent
  myIndex: MeContent
}

interface Tab {
  label: string
  content: keyof TabContents
  icon: string
  activeIcon: string
}

/** In the order of `shellTabs`. */
export const tabs: readonly Tab[] = [
  { label: '首页', content: 'homeIndex', icon: 'i-tabler-home', activeIcon: 'i-tabler-home-filled' },
  { label: '书城', content: 'bookCityIndex', icon: 'i-tabler-books', activeIcon: 'i-tabler-books' },
  { label: '积分商城', content: 'mallList', icon: 'i-tabler-gift', activeIcon: 'i-tabler-gift-filled' },
  {
    label: '书篮',
    content: 'bookBasketIndex',
    icon: 'i-tabler-basket',
    activeIcon: 'i-tabler-basket-filled',
  },
  { label: '我的', content: 'myIndex', icon: 'i-tabler-user', activeIcon: 'i-tabler-user-filled' },
]
