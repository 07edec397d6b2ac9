import { expect, test } from 'vitest'
import { handleItemsOf, handlingsFor, toDecision, volumesToShip } from './decisions'

test.each([
  { proposed: 1, chosen: 2, offered: '1234' },
  { proposed: '2', chosen: 3, offered: '234' },
])('a book proposed as $proposed and changed to $chosen offers $offered', ({ proposed, chosen, offered }) => {
  const decision = { ...toDecision({ proposalDealType: proposed }), proposalDealType: chosen }
  expect(handlingsFor(decision).map(({ id }) => id)).toEqual([...offered])
})

test('every decision is sent, and only the volumes shipped back are counted', () => {
  const decisions = [
    { id: 'a', proposalDealType: '4', dealType: 1, bookNum: '3', qualifiedImg: 'p1,p2' },
    { id: 'b', proposalDealType: 1, bookNum: 5, qualifiedImg: null },
    { id: 'c', proposalDealType: 4, bookNum: 1, qualifiedImg: 'p3' },
  ].map(toDecision)
  expect(volumesToShip(decisions)).toBe(4)
  expect(handleItemsOf(decisions)).toEqual([
    { itemId: 'a', dealType: 4, imageId: 'p1' },
    { itemId: 'b', dealType: 1 },
    { itemId: 'c', dealType: 4, imageId: 'p3' },
  ])
})
