import { expect, it } from 'vitest'
import { countText, positionText, type ExpressTransOrder } from './expressTransOrder'

it.each<[Partial<ExpressTransOrder>, string]>([
  [{ bookNum: 2, orderBookNum: 0 }, '2本'],
  [{ bookNum: 2, orderBookNum: 5, bookTotalNum: 4 }, '2/5本(4册)'],
  [{ bookNum: 3, orderBookNum: '3', bookTotalNum: '3' }, '3本'],
  [{ bookNum: null, orderBookNum: null }, '0本'],
  [{ leixin: '借阅单', amountTotal: 2, shareBookNo: 9 }, '2本(2册)'],
  [{ leixin: '借阅单', amountTotal: 0 }, '0本'],
  [{ leixin: '共享单', amountTotal: 2, shareBookNo: 9 }, '9本'],
])('counts %o as %s', (order, text) => expect(countText({ id: '1', ...order })).toBe(text))

it.each([
  [1, '共享还书格'],
  ['2', '吧台'],
  [3, '共享还书篮'],
  [4, ''],
  [null, ''],
])('names the place of type %s "%s"', (type, text) => expect(positionText(type, '吧台')).toBe(text))
