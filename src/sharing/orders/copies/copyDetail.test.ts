import { expect, test } from 'vitest'
import { stateLine } from './copyDetail'

const confirmed = '2024-03-05 08:07:09'

test.each([
  [confirmed, '1', '2', '已捐赠 希望小学'],
  ['null', 1, 2, '已下架'],
  [null, 3, 3, '已下架'],
  [confirmed, 1, 1, '待捐赠'],
  [confirmed, 4, 4, '已寄出'],
  [confirmed, 2, 4, ''],
])('confirmed %s with handling %s in state %s', (userConfirmationTime, dealType, dealStatus, text) => {
  expect(stateLine({ userConfirmationTime, dealType, dealStatus }, '希望小学')).toBe(text)
})
