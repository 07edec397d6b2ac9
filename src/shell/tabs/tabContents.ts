import type { Component, InjectionKey } from 'vue'

/**
 * What other features place in the shell. The content of a tab is made when the tab is first shown and stays alive
 * behind the others, with its state and its scroll place. The shell calls its `init` each time the tab comes up or
 * is tapped again; page events (`onShow`, `onReachBottom` ...) are the shell's own, and it passes them on through
 * the methods below.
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

type Loader<Exposed> = () => Promise<{ default: Component & (new (...given: never) => Exposed) }>

/**
 * Where each part comes from. A feature adds its line as soon as its component exists; until then the shell does
 * without it, and a tab says so:
 *
 *   mallList: () => import('@/points/mallList.vue'),
 */
export const parts: { [Name in PartName]?: Loader<ShellParts[Name]> } = {
  homeIndex: () => import('@/discovery/home/homeIndex.vue'),
  bookBasketIndex: () => import('@/basket/screen/bookBasketIndex.vue'),
}

/** Where the shell finds what the parts expose, as long as they live. */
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
  /** What the tab is for, said while its content is missing. */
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
