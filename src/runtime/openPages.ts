import { shallowReactive, type Component, type InjectionKey } from 'vue'
import type { Query, Route, RoutePath } from './routeTable'

export type PageEvent =
  'pullDownRefresh' | 'reachBottom' | 'pageScroll' | 'backPress' | 'shareChat' | 'shareTimeline'
export type BackCause = 'key' | 'gesture' | 'browser'

/** One page on the stack. Pages below the top stay alive as they were left. */
export interface Page {
  readonly key: string
  readonly route: RoutePath
  readonly query: Query
  readonly settings: Route
  /** Missing until the page's code has arrived. */
  component?: Component
  failed: boolean
  /** False for lower pages restored after a reload; they mount when they reach the top. */
  awake: boolean
  /** A reload has made it anew: what it does by itself at first is done, and what others have left for it still counts. */
  isReopened: boolean
  visible: boolean
  /** Somebody has tapped or typed on it, so that it may hold what a new copy would lack. */
  touched: boolean
  /** The page above is being dragged away, so that a part of this one shows. */
  peeking: boolean
  pullDown: boolean
  refreshing: boolean
  scroller?: HTMLElement
  /** The heights of the open sheets and dialogs that lie over all of it. */
  readonly covers: Set<number>
  readonly handlers: Map<PageEvent, Set<(argument: never) => unknown>>
}

/** The page that a component stands on. */
export const pageKey: InjectionKey<Page> = Symbol('page')

/** The open pages, the visible one last. Only `pageStack.ts` changes them. */
export const stack = shallowReactive<Page[]>([])

export const pageStack: readonly Page[] = stack
export const topPage = (): Page | undefined => stack[stack.length - 1]
