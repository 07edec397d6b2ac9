/** Preload margin around the viewport, in pixels. */
const margin = 600

/** Known by their classes: asking for a computed style while a page is put together lays the whole page out early. */
const scrollers =
  '.page-scroller, [class*="overflow-auto"], [class*="overflow-x-auto"], [class*="overflow-y-auto"]'
/** May scroll or be fixed; only their computed style tells. */
const candidates = `${scrollers}, .van-popup, .fixed, .bottom-bar`

/** The element whose scrolling moves this one; null when there is none, as in a fixed bar. */
export function scrollerOf(element: Element): HTMLElement | null {
  let parent = element.parentElement?.closest<HTMLElement>(candidates)
  while (parent) {
    if (parent.matches(scrollers)) return parent
    const { overflowY, position } = getComputedStyle(parent)
    if (/auto|scroll/.test(overflowY)) return parent
    // An observer rooted at a scroller never sees what is fixed inside it.
    if (position === 'fixed') break
    parent = parent.parentElement?.closest<HTMLElement>(candidates)
  }
  return null
}

type Watcher = (near: boolean) => void

const observers = new WeakMap<Element, IntersectionObserver>()
const watchers = new WeakMap<Element, Watcher>()

function observerOf(root: HTMLElement) {
  let observer = observers.get(root)
  if (!observer) {
    const tell = (entries: IntersectionObserverEntry[]) => {
      for (const entry of entries) watchers.get(entry.target)?.(entry.isIntersecting)
    }
    observer = new IntersectionObserver(tell, { root, rootMargin: `${margin}px` })
    observers.set(root, observer)
  }
  return observer
}

/** Reports when an element nears or leaves the viewport, and once shortly after the call. */
export function watchNear(element: Element, work: Watcher) {
  const observer = observerOf(scrollerOf(element) ?? document.body)
  watchers.set(element, work)
  observer.observe(element)
  return {
    /** Reports the state again, for example after the page has grown. */
    again() {
      observer.unobserve(element)
      observer.observe(element)
    },
    stop() {
      observer.unobserve(element)
      watchers.delete(element)
    },
  }
}
