import { defineAsyncComponent, type Component, type InjectionKey } from 'vue'
import type { HomeData } from './useShellHomeData'

/**
 * Components that other features contribute to the shell. A tab's content is created when first shown and then kept
 * alive with its state and scroll position. The shell calls its `init` whenever the tab is shown or tapped again, and
 * forwards page events (`onShow`, `onReachBottom` ...) through the methods below.
 */
export interface ShellParts {
  homeIndex: HomeContent
  bookCityIndex: BookCityContent
  mallList: MallContent
  bookBasketIndex: TabContent
  myIndex: MeContent
  'reading-benefit-welcome': object
  globalAudio: object
  joinChatgroup: { handleShow(): unknown }
  /** Gets `from`, the kind of prize that it leads to. */
  freeLinqu: object
  pointsGetdialog: object
}

export type PartName = keyof ShellParts

/** Props and listeners that the shell gives to the contents of its tabs. */
export interface TabProps {
  homeData?: HomeData
  initialCategory?: string
  onChange?: (tab: number) => unknown
  onGetMore?: (kind?: 0 | 5) => unknown
  onFreeshuaxin?: () => unknown
  onSharePublish?: () => unknown
  onResellPublish?: () => unknown
  onGetRegeo?: () => unknown
  onHandleJoinChatgroup?: () => unknown
}

/** Everything that `shell-part` passes on to a part. */
export interface PartProps extends TabProps {
  /** reading-benefit-welcome */
  autoShow?: boolean
  /** globalAudio */
  pageRoute?: string
  /** freeLinqu */
  from?: string
  /** pointsGetdialog, like all that follow. */
  show?: boolean
  title?: string
  points?: number
  'onUpdate:show'?: (show: boolean) => unknown
  onClose?: () => unknown
  onRedeem?: () => unknown
  onShare?: () => unknown
}

type Loader<Exposed> = () => Promise<{ default: Component & (new (...given: never) => Exposed) }>

/**
 * Where each part comes from. A feature adds its line as soon as its component exists; until then the shell does
 * without it, and a tab says so:
 *
 *   mallList: () => import('@/points/mallList.vue'),
 */
export const parts: { [Name in PartName]?: Loader<ShellParts[Name]> } = {
  homeIndex: () => import('@/discovery/home/homeIndex.vue'),
  bookCityIndex: () => import('@/discovery/bookCity/bookCityIndex.vue'),
  bookBasketIndex: () => import('@/basket/screen/bookBasketIndex.vue'),
  myIndex: () => import('@/account/me/myIndex.vue'),
  joinChatgroup: () => import('@/sharecards/widgets/joinChatgroup.vue'),
}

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

/** Registry of what the mounted parts expose. */
export const arrivedParts: InjectionKey<Partial<ShellParts>> = Symbol('arrivedParts')

export interface TabContent {
  /** Brings the content up to date without emptying it first. */
  init(): unknown
}

/**
 * Gets `homeData`. Emits `change`(tab), `getMore`(kind), `freeshuaxin`, `share-publish` and `resell-publish`.
 * It has no `init`: the shell reloads its blocks one by one.
 */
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

/** Gets `homeData`. */
export interface BookCityContent extends TabContent {
  /** Loads the next page of its category list, whose number is `pageNum`. */
  billboard(): unknown
  readonly pageNum: number
}

/** Gets `initialCategory`, the id or name of the category to open on. */
export interface MallContent extends TabContent {
  loadMore(): unknown
}

// The basket emits `getRegeo` when its rows have changed, and `change` for the way to the book city.

/** Emits `handleJoinChatgroup` for the reading groups. */
export interface MeContent extends TabContent {
  /** Its honorary-title card, or its points-level card, is open: a share shows the picture of that card. */
  readonly titleshow: boolean
  readonly shareshow: boolean
  readonly titleShare1?: { posterImg: string } | null
  readonly rankShare1?: { posterImg: string } | null
}

export interface Tab {
  label: string
  part: PartName
  icon: string
  activeIcon: string
  /** Placeholder text shown while the tab has no content. */
  note: string
}

export const tabs: readonly Tab[] = [
  { label: '首页', part: 'homeIndex', icon: 'i-tabler-home', activeIcon: 'i-tabler-home-filled', note: '' },
  {
    label: '书城',
    part: 'bookCityIndex',
    icon: 'i-tabler-books',
    activeIcon: 'i-tabler-books',
    note: '在这里找书、借书、买书',
  },
  {
    label: '积分商城',
    part: 'mallList',
    icon: 'i-tabler-gift',
    activeIcon: 'i-tabler-gift-filled',
    note: '在这里用积分换好物',
  },
  {
    label: '书篮',
    part: 'bookBasketIndex',
    icon: 'i-tabler-basket',
    activeIcon: 'i-tabler-basket-filled',
    note: '在这里结算选好的图书',
  },
  {
    label: '我的',
    part: 'myIndex',
    icon: 'i-tabler-user',
    activeIcon: 'i-tabler-user-filled',
    note: '在这里查看订单和个人资料',
  },
]
