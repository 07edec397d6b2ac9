import { expect, test } from 'vitest'
import { pinyinInitial } from './pinyinInitial'

test('places stand under the letter that people look for', () => {
  const names = ['安徽省', '重庆市', '长沙市', '鄂州市', '济南市', '山东省', '厦门市', '浙江省', '', null]
  expect(names.map(pinyinInitial)).toEqual(['A', 'C', 'C', 'E', 'J', 'S', 'X', 'Z', '', ''])
})
