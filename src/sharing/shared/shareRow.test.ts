import { expect, test } from 'vitest'
import { sharePlaceholder } from './shareRow'

test.each([
  [{ status: '7', imageId: 'a,' }, '拍摄中…'],
  [{ status: 10, imageId: 'a,b,', bookCategoryNames: '史记,拍摄中,' }, '拍摄中…'],
  [{ status: 9 }, '拍摄中…'],
  [{ status: 9, imageId: 'a,' }, undefined],
  [{ status: 12, imageId: '' }, '核验失败'],
  [{ status: null }, '暂未核验'],
])('the photos of the share %j', (share, text) => expect(sharePlaceholder({ id: '1', ...share })).toBe(text))
