import { expect, test } from 'vitest'
import { bookSplit } from './bookSplit'

test.each([
  ['- -', 10, 2],
  ['- + + -', 12, 0],
  ['5', 5, 7],
  ['0 -', 0, 12],
  ['-3', 0, 12],
  ['900 +', 500, 0],
  ['- other - 5', 5, 2],
])('of 12 books, after %s', (moves, childrenBookNum, otherBookNum) => {
  const split = bookSplit(12)
  for (const move of moves.split(' ')) {
    if (move === 'other') split.settleOther(1)
    else if (move === '+' || move === '-') split.stepChildren(move === '+' ? 1 : -1)
    else {
      split.counts.childrenBookNum = move
      split.settleChildren()
    }
  }
  expect(split.result()).toEqual({ childrenBookNum, otherBookNum })
})
