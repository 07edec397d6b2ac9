import DOMPurify from 'dompurify'
import { opensFromContent, opensFromLink } from '@/foundation/navigation/outsidePages'
import { store } from '@/foundation/store'
import { isRoute } from '@/runtime/pages'

const tags =
  'h1 h2 h3 h4 h5 h6 p div span br hr strong b em i u s del ul ol li blockquote pre code a img table thead tbody tr th td'
const attributes = ['href', 'src', 'alt', 'start', 'colspan', 'rowspan']
/** What an editor sets. Nothing here can load an address or lay text over the page. */
const styles = ['color', 'background-color', 'font-size', 'font-weight', 'text-align', 'text-indent', 'width']

/**
 * HTML from outside, reduced to an allow-list. `plain` also drops styles, pictures from other servers, and links to
 * pages that a stranger may not open.
 */
export function sanitise(html: string, plain = false): DocumentFragment {
  const fragment = DOMPurify.sanitize(html, {
    ALLOWED_TAGS: tags.split(' '),
    ALLOWED_ATTR: plain ? attributes : [...attributes, 'style', 'width'],
    ALLOW_DATA_ATTR: false,
    ALLOW_ARIA_ATTR: false,
    RETURN_DOM_FRAGMENT: true,
  })
  if (!fragment) return new DocumentFragment()
  for (const link of fragment.querySelectorAll('[href]')) {
    const address = link.getAttribute('href')!
    const opens = plain ? opensFromLink : opensFromContent
    if (!address.startsWith('/') || !isRoute(address) || !opens(address)) link.removeAttribute('href')
  }
  for (const picture of fragment.querySelectorAll('img')) {
    if (plain && !picture.getAttribute('src')?.startsWith(`${store.imgUrl}/`)) picture.remove()
  }
  for (const element of fragment.querySelectorAll<HTMLElement>('[style]')) {
    const kept = styles.map((name) => [name, element.style.getPropertyValue(name)] as const)
    element.removeAttribute('style')
    for (const [name, value] of kept) if (value) element.style.setProperty(name, value)
  }
  return fragment
}
