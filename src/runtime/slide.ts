import { lastChange, pageStack } from './pageStack'
import { reducedMotion } from './reducedMotion'

type Movement = 'enter' | 'cover' | 'uncover' | 'leave'

const movements: Record<Movement, [from: string, to: string]> = {
  enter: ['translateX(100%)', 'none'],
  cover: ['none', 'translateX(-25%)'],
  uncover: ['translateX(-25%)', 'none'],
  leave: ['none', 'translateX(100%)'],
}

/** Each frame's last animation: before Chromium 110 one that nobody holds gets lost and keeps its page aside. */
const latest = new WeakMap<HTMLElement, Animation>()

/** Slides a page frame in or out. Animates only transforms, to avoid repaints. */
export async function slide(frame: HTMLElement, movement: Movement) {
  const moves = lastChange() !== 'swap' && (pageStack.length > 1 || movement !== 'enter')
  if (reducedMotion() || !moves) return
  const [from, to] = movements[movement]
  const start = frame.style.transform || from
  frame.style.transform = ''
  const animation = frame.animate([{ transform: start }, { transform: to }], {
    duration: 300,
    easing: 'cubic-bezier(0.25, 0.8, 0.3, 1)',
    fill: 'forwards',
  })
  latest.get(frame)?.cancel()
  latest.set(frame, animation)
  try {
    await animation.finished
  } catch {
    // Cancelled by a newer animation.
  }
  if (frame.dataset.top) animation.cancel()
}
