import { expect, test } from 'vitest'
import { isServed, regionOf } from './regionRules'

const region = (id: string, province: string, city: string, name: string) => ({ id, province, city, name })
const regions = [
  region('changchun', '吉林省', '长春市', '朝阳区'),
  region('beijing', '北京市', '市辖区', '朝阳区'),
  region('nanjing', '江苏', '南京', '鼓楼区'),
  region('xuzhou', '江苏省', '徐州市', '鼓楼区'),
  region('nanning', '广西壮族自治区', '南宁市', '青秀区'),
]
const named = (district: string) => regions.filter(({ name }) => name === district)

test.each([
  ['北京市', '北京市', '朝阳区', 'beijing'],
  ['吉林省', '长春市', '朝阳区', 'changchun'],
  ['江苏省', '徐州市', '鼓楼区', 'xuzhou'],
  ['江苏省', '南京市', '鼓楼区', 'nanjing'],
  ['福建省', '福州市', '鼓楼区', undefined],
  ['广西', '南宁市', '青秀区', 'nanning'],
])('%s %s %s', (province, city, district, id) => {
  expect(regionOf(named(district), { province, city, district, adcode: '' })?.id).toBe(id)
})

test('some provinces are not served', () => {
  expect(['650102', 540000, '370102', ''].map(isServed)).toEqual([false, false, true, true])
})
