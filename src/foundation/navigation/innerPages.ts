import { parseTarget, type RoutePath } from '@/runtime/routeTable'

/** They believe their query: an identity, a name, an amount. Only the app itself opens them, no link and no content. */
const innerPages: RoutePath[] = [
  'pageshome/pages/other/bindPhone',
  'pagesstudy/pages/tradeChat',
  'pagesmy/pages/other/checkdealDetails',
]

/** Asked about every address that a stranger may have written. The login's query names the page that follows it. */
export function isInnerPage(address: string) {
  const { route, query } = parseTarget(address)
  return innerPages.includes(route) || (route === 'pages/index/login' && 'url' in query)
}
