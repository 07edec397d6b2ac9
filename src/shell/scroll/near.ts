/** What is this close to the screen gets ready, in pixels. */
const margin = 600

/** Asking the browser for the style of every ancestor is dear; only these can scroll. */
const mayScroll = '.page-scroller, .van-popup, [class*="overflow"]'

/** The element whose scrolling moves this one. */
export function scrollerOf(element: Element): HTMLElement | null {
  let parent = element.parentElement?.closest<HTMLElement>(mayScroll)
  while (parent && !/auto|scroll/.test(getComputedStyle(parent).overflowY)) {
    parent = parent.parentElement?.closest<HTMLElement>(mayScroll)
  }
  return parent ?? null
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

/** Tells when an element comes near the screen and when it leaves again; the first answer comes soon. */
export function watchNear(element: Element, work: Watcher) {
  const observer = observerOf(scrollerOf(element) ?? document.body)
  watchers.set(element, work)
  observer.observe(element)
  return {
    /** Asks for a new answer, as after a change of the page's length. */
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
