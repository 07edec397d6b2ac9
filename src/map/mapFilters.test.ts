import { expect, test } from 'vitest'
import { districtTitle } from './mapFilters'

test.each([
  ['历下区', '历下阅读数字地图'],
  ['高新区东片', '高新区东阅读数字地图'],
  ['平阴县', '平阴县阅读数字地图'],
  [null, '阅读数字地图'],
])('the map of %s is called %s', (name, title) => expect(districtTitle(name)).toBe(title))
