import { computed, onBeforeUnmount, shallowRef, watch, type Ref } from 'vue'
import { margin, useVisibleRange } from '../scroll/useVisibleRange'
import { cardKey } from './feedCard'
import type { PlacedCard } from './feedLayout'

/** How far from the screen cards are built ahead, and in what blocks their outlines are, in pixels. */
const cardReach = 600
const outlineBlock = 4000
/** Nobody reads at this speed, in pixels per millisecond. */
const flingSpeed = 1.5
/** A fling is over when the visible range has stood still for so many milliseconds. */
const flingPause = 140
/** A phone that takes longer for a card, in milliseconds, can't build cards during a fling and still take taps. */
const cardBudget = 8
const frameTime = 16

/** A stretch of the columns, in rpx from their top. */
interface Stretch {
  top: number
  bottom: number
}

const distance = (card: PlacedCard, { top, bottom }: Stretch) =>
  Math.max(0, card.top - bottom, top - card.top - card.height)

/**
 * The keys of the cards to show after one more step: what is missing on the screen comes at once, what is missing
 * within `reach` one card at a time, nearest first. Cards beyond it are dropped.
 */
function nextCards(
  placed: readonly PlacedCard[],
  built: ReadonlySet<string>,
  screen: Stretch,
  reach: number,
) {
  const near = placed.filter((card) => distance(card, screen) <= reach)
  const waiting = near
    .filter(({ card }) => !built.has(cardKey(card)))
    .sort((one, other) => distance(one, screen) - distance(other, screen))
    .filter((card, at) => at > 0 && distance(card, screen) > 0)
  const keys = new Set(near.filter((card) => !waiting.includes(card)).map(({ card }) => cardKey(card)))
  return { keys, done: !waiting.length }
}

/**
 * Chooses what the feed renders. Cards near the screen are built in small steps; those further away stand as cheap
 * outlines, which is also what a slow phone shows of the cards that a fling passes.
 */
export function useDrawnCards(place: Ref<HTMLElement | null>, placed: () => readonly PlacedCard[]) {
  const { range, scroller } = useVisibleRange(place)
  const built = shallowRef<ReadonlySet<string>>(new Set())
  const inRpx = (pixels: number) => (pixels * 750) / (scroller()?.clientWidth || 375)
  let frame = 0
  /** A running average; until it is measured the phone counts as slow. */
  let cardTime = 2 * cardBudget

  function step() {
    const start = performance.now()
    const screen = { top: inRpx(range.value.top + margin), bottom: inRpx(range.value.bottom - margin) }
    const { keys, done } = nextCards(placed(), built.value, screen, inRpx(cardReach))
    const added = [...keys].filter((key) => !built.value.has(key)).length
    if (added || keys.size !== built.value.size) built.value = keys
    // The timer fires after this frame's layout and paint.
    if (added === 1) setTimeout(() => (cardTime = (cardTime + performance.now() - start) / 2))
    cancelAnimationFrame(frame)
    if (!done) stepAhead()
  }

  const scrollTop = () => scroller()?.scrollTop ?? 0

  /** Tells in the next frame but one whether the page moves too fast for its reader. */
  function watchSpeed(tell: (fast: boolean) => void) {
    cancelAnimationFrame(frame)
    frame = requestAnimationFrame(() => {
      const from = scrollTop()
      frame = requestAnimationFrame(() => tell(Math.abs(scrollTop() - from) > flingSpeed * frameTime))
    })
  }

  /** Building ahead leaves every other frame free for taps, and on a slow phone waits while the page moves fast. */
  const stepAhead = () => watchSpeed((fast) => (fast && cardTime > cardBudget ? stepAhead() : step()))

  function stepSoon() {
    cancelAnimationFrame(frame)
    frame = requestAnimationFrame(step)
  }

  let fling: ReturnType<typeof setTimeout> | undefined
  function endFling() {
    clearTimeout(fling)
    fling = undefined
    stepSoon()
  }
  /** A phone that is busy tells late how far the page has moved: only its speed shows that the fling is over. */
  function followFling() {
    clearTimeout(fling)
    fling = setTimeout(() => watchSpeed((fast) => (fast ? followFling() : endFling())), flingPause)
  }

  let last = { time: 0, scrollTop: 0 }
  watch(range, () => {
    const now = { time: performance.now(), scrollTop: scrollTop() }
    const [elapsed, moved] = [now.time - last.time, Math.abs(now.scrollTop - last.scrollTop)]
    last = now
    // What grows above the feed moves it too.
    if (!moved) return void (fling || stepSoon())
    // The speed of a scroll that has just begun is not known yet.
    const isFling = elapsed > 4 * flingPause || moved / elapsed > flingSpeed
    if (!isFling || cardTime <= cardBudget) return endFling()
    cancelAnimationFrame(frame)
    followFling()
  })
  watch(placed, () => fling || step(), { immediate: true })
  onBeforeUnmount(() => {
    cancelAnimationFrame(frame)
    clearTimeout(fling)
  })

  const isBuilt = ({ card }: PlacedCard) => built.value.has(cardKey(card))
  const block = computed(() => Math.round(range.value.top / outlineBlock) * outlineBlock)
  const cards = computed(() => placed().filter(isBuilt))
  const outlines = computed(() => {
    const around = { top: inRpx(block.value - outlineBlock), bottom: inRpx(block.value + 1.5 * outlineBlock) }
    return placed().filter((card) => !distance(card, around) && !isBuilt(card))
  })
  return { cards, outlines }
}
