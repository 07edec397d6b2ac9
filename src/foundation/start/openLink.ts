import { watch } from 'vue'
import { isRoute, openPage, outsideAddress, relaunchPage, topPage } from '@/runtime/pages'
import { entryPage, shellPage } from '@/runtime/pagesTable'

/** The route and query in `pagora://route?query`, `https://host/route?query` or `https://host/#/route?query`. */
function targetOf(link: string) {
  const [, path = '', hash = ''] = /^(?:pagora:|https:\/\/[^/?#]+)\/*([^#]*)(?:#\/*(.*))?$/i.exec(link) ?? []
  return [hash, path].find(isRoute)
}

/** Opens the page that a link from outside names. Other links, WeChat's callbacks among them, are ignored. */
export function openLink(link: string) {
  const target = targetOf(link)
  const route = target?.split('?')[0]
  if (!route || route === entryPage) return
  const open = () => void (route === shellPage ? relaunchPage : openPage)(outsideAddress(`/${target}`))
  // The entry page asks for the user's consent and then clears the stack, so a link waits until it has gone.
  const started = () => (topPage()?.route ?? entryPage) !== entryPage
  if (started()) open()
  else watch(started, open, { once: true })
}
