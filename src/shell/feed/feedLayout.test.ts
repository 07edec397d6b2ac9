import { expect, test } from 'vitest'
import { toFeedCard } from './feedCard'
import { gap, narrowCards, placeCards, wideCards } from './feedLayout'
import type { FeedType } from './homeWaterfall'

const cards = (types: FeedType[], comment = '安静得像渡口的水，适合在周末的早上一个人慢慢读。') =>
  types.map((type, index) => toFeedCard({ id: String(index), type, extendFields: { comment } }))

test('cards take turns', () => {
  const { placed } = placeCards(cards([3, 4, 7, 2, 6, 10, 11]), wideCards)
  expect(placed.map(({ column }) => column)).toEqual([0, 1, 0, 1, 0, 1, 0])
})

test.each([wideCards, narrowCards])('neither column runs away, however uneven the cards are: %o', (style) => {
  const all = cards(Array.from({ length: 2000 }, (_, index) => (index % 2 ? 9 : 11)))
  const { placed, height } = placeCards(all, style)
  const ends = [0, 1].map((column) => {
    let end = 0
    for (const card of placed.filter((one) => one.column === column)) {
      expect(card.top).toBe(end)
      end = card.top + card.height + gap
    }
    return end
  })
  expect(Math.abs(ends[0]! - ends[1]!)).toBeLessThan(1200)
  expect(height).toBe(Math.max(...ends))
  // A further page moves nothing.
  expect(placeCards(all.slice(0, 700), style).placed).toEqual(placed.slice(0, 700))
})

test.each([
  ['短短一句', 1, 1],
  ['一二三四五六七八九十一', 1, 1],
  ['一二三四五六七八九十一二', 2, 1],
  ['Reading by the lake', 1, 1],
  ['一二三四五六七八九十一', 2, 1.3],
])('"%s" takes %d line(s) in letters of %d times their size', (title, lines, enlarged) => {
  expect(placeCards(cards([3], title), wideCards, enlarged).placed[0]!.lines).toBe(lines)
})

test('a card grows with the letters of the phone, and its picture stays', () => {
  const heightAt = (enlarged?: number) => placeCards(cards([3]), wideCards, enlarged).placed[0]!.height
  const picture = parseFloat(wideCards.activityHeight)
  expect(heightAt(1.3) - picture).toBeCloseTo(1.3 * (heightAt() - picture))
})
