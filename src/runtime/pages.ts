import { getCurrentInstance, inject, onBeforeMount, onBeforeUnmount, onMounted, watch } from 'vue'
import { askedBy } from './asker'
import { pageKey } from './openPages'
import { topPage, type BackCause, type Page, type PageEvent } from './pageStack'
import type { Query } from './routeTable'

export { pageKey }
export {
  backPage,
  openPage,
  pageStack,
  relaunchPage,
  replacePage,
  switchTab,
  topPage,
  type Page,
} from './pageStack'
export {
  addressOf,
  isRoute,
  outsideAddress,
  type PageAddress,
  type Query,
  type QueryInput,
  type RoutePath,
} from './routeTable'

/** The page that contains the calling component. */
export function usePage(): Page {
  const page = getCurrentInstance() ? inject(pageKey, undefined) : undefined
  if (!page) throw new Error('Only a component that stands on a page has a page')
  return page
}

/** Runs once, after the setup, with the page's query. */
export function onLoad<T extends object = Query>(work: (query: Partial<T>) => unknown) {
  const page = usePage()
  onBeforeMount(() => void work(page.query as Partial<T>))
}

/** Runs when the page appears, at first and each time it comes to the top or the app to the front. */
export function onShow(work: () => unknown) {
  const page = usePage()
  onMounted(() => {
    const show = () => page.visible && void askedBy('page', work)
    show()
    watch(() => page.visible, show)
  })
}

/** Runs when another page covers this one or the app goes to the back. */
export function onHide(work: () => unknown) {
  const page = usePage()
  onMounted(() =>
    watch(
      () => page.visible,
      (visible) => !visible && void work(),
      { flush: 'sync' },
    ),
  )
}

/** Runs when the page leaves the stack. */
export const onUnload = (work: () => unknown) => onBeforeUnmount(() => void work())

function listen<T>(event: PageEvent, work: (argument: T) => unknown) {
  const { handlers } = usePage()
  const all = handlers.get(event) ?? new Set()
  handlers.set(event, all)
  all.add(work as (argument: never) => unknown)
  const stop = () => void all.delete(work as (argument: never) => unknown)
  onBeforeUnmount(stop)
  return stop
}

/** The user pulled the page down; the indicator stays until the returned promise is done. */
export const onPullDownRefresh = (work: () => unknown) => listen('pullDownRefresh', work)

/** The end of the page came near. */
export const onReachBottom = (work: () => unknown) => listen('reachBottom', work)

export const onPageScroll = (work: (scroll: { scrollTop: number }) => unknown) => listen('pageScroll', work)

/** Intercepts back navigation (key, swipe, browser button). Return true to stay on the page. */
export const onBackPress = (work: (cause: BackCause) => boolean | void) => listen('backPress', work)

export interface ShareContent {
  title?: string
  path?: string
  imageUrl?: string
  query?: string
}

/** The origin of a share: an item's button with its data, or the page's menu. */
export interface ShareRequest<Data = Record<string, unknown>> {
  from?: 'button' | 'menu'
  data?: Data
}

type ShareAnswer<Data> = (request: ShareRequest<Data>) => ShareContent | Promise<ShareContent>

/** Provides the page's content for a chat share. */
export const onShareAppMessage = <Data = Record<string, unknown>>(work: ShareAnswer<Data>) =>
  listen('shareChat', work)

/** Provides the page's content for a timeline share. */
export const onShareTimeline = <Data = Record<string, unknown>>(work: ShareAnswer<Data>) =>
  listen('shareTimeline', work)

/** The top page's own share content, if it provides any. */
export async function pageShareContent(
  kind: 'shareChat' | 'shareTimeline',
  request: ShareRequest = { from: 'menu' },
): Promise<ShareContent | undefined> {
  const work = [...(topPage()?.handlers.get(kind) ?? [])].pop() as ShareAnswer<never> | undefined
  return work?.(request as ShareRequest<never>)
}

export function stopPullDownRefresh() {
  const page = topPage()
  if (page) page.refreshing = false
}

/** Scrolls the page on top to a height or to an element. */
export function scrollPageTo(place: number | string, smooth = true) {
  const scroller = topPage()?.scroller
  if (!scroller) return
  const behavior = smooth ? 'smooth' : 'instant'
  if (typeof place === 'number') scroller.scrollTo({ top: place, behavior })
  else scroller.querySelector(place)?.scrollIntoView({ behavior, block: 'start' })
}

/** Bounding rectangle of an element on the top page. */
export const getRect = (selector: string) =>
  topPage()?.scroller?.querySelector(selector)?.getBoundingClientRect()

/** An interval that runs only while the page is visible. Stops on unmount or through the returned function. */
export function every(milliseconds: number, work: () => unknown) {
  const page = usePage()
  let timer: ReturnType<typeof setInterval> | undefined
  const pause = () => {
    clearInterval(timer)
    timer = undefined
  }
  const unwatch = watch(
    () => page.visible,
    (visible) => {
      pause()
      if (visible) timer = setInterval(() => askedBy('page', work), milliseconds)
    },
    { immediate: true, flush: 'sync' },
  )
  const stop = () => {
    unwatch()
    pause()
  }
  onBeforeUnmount(stop)
  return stop
}
