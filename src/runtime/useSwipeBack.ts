import type { Ref } from 'vue'
import { backPage, holdsBack, pageStack, topPage, type Page } from './pageStack'
import { useTouch } from './useTouch'

const edge = 24

/** Swipe-back gesture from the left edge, unless the route or the page blocks it. */
export function useSwipeBack(page: Page, frame: Ref<HTMLElement | null>) {
  const canClose = page.settings.popGesture !== 'none' && pageStack[0] !== page
  let startX = 0
  let startY = 0
  let state: 'idle' | 'maybe' | 'drag' = 'idle'

  const peek = (peeking: boolean) => {
    const below = pageStack[pageStack.indexOf(page) - 1]
    if (below) below.peeking = peeking
  }
  const offset = (event: TouchEvent) => event.changedTouches[0]!.clientX - startX

  function onStart(event: TouchEvent) {
    const touch = event.touches[0]!
    const left = frame.value!.getBoundingClientRect().left
    const possible = event.touches.length === 1 && touch.clientX - left < edge
    state = possible && topPage() === page ? 'maybe' : 'idle'
    startX = touch.clientX
    startY = touch.clientY
  }

  function onMove(event: TouchEvent) {
    if (state === 'idle') return
    const dx = offset(event)
    if (state === 'maybe') {
      const dy = Math.abs(event.changedTouches[0]!.clientY - startY)
      if (dy > 12 || dx < -4) state = 'idle'
      else if (dx > 12) {
        state = 'drag'
        peek(true)
      }
    }
    if (state !== 'drag') return
    if (event.cancelable) event.preventDefault()
    frame.value!.style.transform = `translateX(${Math.max(0, dx)}px)`
  }

  async function onEnd(event: TouchEvent) {
    if (state !== 'drag') return
    state = 'idle'
    const element = frame.value!
    const far = event.type === 'touchend' && offset(event) > element.clientWidth * 0.3
    if (far && !holdsBack('gesture')) {
      peek(false)
      return void backPage()
    }
    const from = element.style.transform
    element.style.transform = ''
    const frames = [{ transform: from }, { transform: 'none' }]
    await element.animate(frames, { duration: 180, easing: 'ease-out' }).finished
    if (state === 'idle') peek(false)
  }

  useTouch(frame, () => canClose, { start: onStart, move: onMove, end: onEnd })
}
