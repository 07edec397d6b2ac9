/** How far a finger has moved between touching and leaving the screen, in pixels. */
interface Travel {
  x: number
  y: number
}

/** Decides when a sideways row has been swiped on past its end. */
export interface SwipeRule {
  /** The row has come to its end, or has left it. */
  edge(atEnd: boolean): void
  start(onMoreTile: boolean): void
  /** True when this touch leads on to the whole list. */
  end(travel: Travel): boolean
}

const isSwipe = ({ x, y }: Travel) => Math.abs(x) > 50 && Math.abs(x) > Math.abs(y)

/** Arriving at the end and the first swipe to the left each count one; at two the next swipe leads on. */
export function countedSwipes(): SwipeRule {
  let count = 0
  return {
    edge(atEnd) {
      if (atEnd && count < 2) count++
    },
    start() {},
    end(travel) {
      if (!isSwipe(travel)) return false
      count = travel.x >= 0 ? 0 : Math.max(count, 1)
      return count === 2
    },
  }
}

/** A swipe to the left leads on when it begins on the more tile, or begins and ends with the row at its end. */
export function swipeAtEnd(): SwipeRule {
  let atEnd = false
  let began = { atEnd: false, fromMore: false }
  return {
    edge: (now) => void (atEnd = now),
    start: (fromMore) => void (began = { atEnd, fromMore }),
    end: (travel) => isSwipe(travel) && travel.x < 0 && (began.fromMore || (began.atEnd && atEnd)),
  }
}
