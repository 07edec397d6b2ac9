import { expect, test } from 'vitest'
import { shareNotice, sharePlaceholder } from './shareRow'

test.each([
  [{ status: '7', imageId: 'a,' }, '拍摄中…'],
  [{ status: 10, imageId: 'a,b,', bookCategoryNames: '史记,拍摄中,' }, '拍摄中…'],
  [{ status: 9 }, '拍摄中…'],
  [{ status: 9, imageId: 'a,' }, undefined],
  [{ status: 12, imageId: '' }, '核验失败'],
  [{ status: null }, '暂未核验'],
])('the photos of the share %j', (share, text) => expect(sharePlaceholder({ id: '1', ...share })).toBe(text))

test.each([
  [{ status: 9, checkQualifiedNo: 2 }, '送来7本，通过2本'],
  [{ status: '7', checkQualifiedNo: 0 }, '送来7本，通过0本'],
  [{ status: 9, checkQualifiedNo: 5, qualifiedAdditionalNum: 2 }, '送来7本，通过5本（7册）'],
  [{ status: 9, checkQualifiedNo: 7 }, ''],
  [{ status: 9, checkQualifiedNo: null }, ''],
  [{ status: 4, checkQualifiedNo: 2 }, ''],
  [{ status: 2, unReceivedReason: '篮子里没有' }, '书阁未收到图书'],
  [{ status: 14, unReceivedReason: '篮子里没有' }, ''],
])('what the sharer of 7 books must know of %j', (share, text) =>
  expect(shareNotice({ id: '1', shareBookNo: 7, ...share })).toBe(text),
)
