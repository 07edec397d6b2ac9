import { expect, it } from 'vitest'
import { dayPrice } from './keptCopy'

it.each([
  [{ rent: 0.35, discount: 0.5, defaultDiscount: 1 }, 0.18],
  [{ rent: 0.35, discount: 0, defaultDiscount: 0.9 }, 0.32],
  [{ rent: 0.5, discount: null, defaultDiscount: 1 }, 0.5],
])('the day price of %j is %d', (copy, price) => expect(dayPrice(copy)).toBe(price))
