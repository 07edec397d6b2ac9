import type { Component } from 'vue'
import { entryPage, packages, tabPages, type Package, type PageStyle, type RoutePath } from './pagesTable'

export type { RoutePath }

/** What navigation takes: a page of the table, with or without a query. */
export type PageAddress = `/${RoutePath}` | `/${RoutePath}?${string}`

/**
 * An address that the compiler can't check: from the server, a scanned code or a link. Opening it answers false
 * unless it names a page of the table.
 */
export const outsideAddress = (text: string) => text as PageAddress

export interface Route extends Omit<PageStyle, 'disableSwipeBack'> {
  /** The path without its leading slash, as the page stack reports it. */
  path: string
  /** A root page: the back key leaves the app there. */
  isQuit: boolean
  isTabBar: boolean
  isNative: boolean
  popGesture?: 'none'
}

export type Query = Record<string, string>
export type QueryInput = Record<string, string | number | boolean | null | undefined>
export type PageLoader = () => Promise<{ default: Component }>
export type FeatureRoutes = Partial<Record<RoutePath, PageLoader>>

export interface Address {
  route: RoutePath
  query: Query
}

const tabPaths = new Set(tabPages.map((tab) => tab.pagePath))

/** The route table: every page that the app knows. */
export const routes: ReadonlyMap<string, Route> = new Map(
  packages.flatMap(({ root, pages }: Package) =>
    pages.map((entry) => {
      const [page, style, isNative = false] = typeof entry === 'string' ? [entry, {}] : entry
      const path = `${root}/${page}`
      const { disableSwipeBack, ...window } = style
      const route: Route = {
        ...window,
        path,
        isQuit: path === entryPage || tabPaths.has(path),
        isTabBar: tabPaths.has(path),
        isNative,
      }
      if (disableSwipeBack) route.popGesture = 'none'
      return [path, route] as const
    }),
  ),
)

const loaders = new Map<string, PageLoader>()
let loadOthers = async (): Promise<FeatureRoutes> => ({})

/** Takes the pages that a start needs. The table of all others is large, so it is fetched with the first of them. */
export function registerPages(pages: FeatureRoutes, others = loadOthers) {
  loadOthers = others
  for (const [path, loader] of Object.entries(pages)) loaders.set(path, loader)
}

/** Registers a development-only page. */
export function registerDevPage(path: string, loader: PageLoader) {
  const known = routes as Map<string, Route>
  known.set(path, { path, isQuit: false, isTabBar: false, isNative: false })
  loaders.set(path, loader)
}

/** Fetches the code of a route's page. */
export async function fetchPage(route: string) {
  const load = loaders.get(route) ?? (await loadOthers())[route as RoutePath]
  return load!()
}

/** True for a route path of the table. */
export const isRoute = (target: string) => routes.has(target.replace(/^\//, '').split('?')[0]!)

function decode(text: string) {
  try {
    return decodeURIComponent(text.replace(/\+/g, ' '))
  } catch {
    return text
  }
}

export function parseQuery(text: string): Query {
  const query: Query = {}
  for (const pair of text.split('&')) {
    if (!pair) continue
    const at = pair.indexOf('=')
    if (at < 0) query[decode(pair)] = ''
    else query[decode(pair.slice(0, at))] = decode(pair.slice(at + 1))
  }
  return query
}

export function queryText(query: QueryInput) {
  return Object.entries(query)
    .filter(([, value]) => value !== undefined && value !== null)
    .map(([key, value]) => `${encodeURIComponent(key)}=${encodeURIComponent(String(value))}`)
    .join('&')
}

/** The address of a page: `/route?key=value`, every value encoded. */
export function addressOf(route: RoutePath | `/${RoutePath}`, query: QueryInput = {}) {
  const text = queryText(query)
  return `/${route.replace(/^\//, '')}${text && `?${text}`}` as PageAddress
}

/** Reads a navigation target, absolute or relative to the page it was opened from. */
export function parseTarget(target: string, from = ''): Address {
  const at = target.indexOf('?')
  const path = at < 0 ? target : target.slice(0, at)
  const segments = path.startsWith('.') ? from.split('/').slice(0, -1) : []
  for (const segment of path.split('/')) {
    if (segment === '..') segments.pop()
    else if (segment && segment !== '.') segments.push(segment)
  }
  return { route: segments.join('/') as RoutePath, query: at < 0 ? {} : parseQuery(target.slice(at + 1)) }
}
