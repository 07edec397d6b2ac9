import { expect, test } from 'vitest'
import { imageIds } from '@/foundation/format/images'
import { roomStatusOf } from '../shared/personalBookstore'
import { chatRowTime, dayLabel, formatDate, messageTime, monthDay } from './dateTexts'
import { pickupDistanceKm } from '@/foundation/place/distance'
import { isValidIsbn, normalizeIsbn } from './isbn'
import { listingImageIds, listingShareTitle, positiveStock, positiveWeight } from './listingRules'
import { isPlatformOrderLogistics } from './logistics'
import { maskMobile, maskName, orderBuyerName } from './masking'
import { fullPickupAddress, pickupRegionName } from './pickupAddress'
import { noticeTarget, noticeTitle } from './studyNotification'

test.each([
  [' isbn-13： 978-7-02 000220-7', '9787020002207', true],
  ['0-8044-2957-x', '080442957X', true],
  ['9787020002208', '9787020002208', false],
  ['9771234567003', '9771234567003', false],
  ['ISBN-11 9787020002207', '119787020002207', false],
  [null, '', false],
])('the ISBN %o reads "%s", valid: %s', (text, isbn, valid) =>
  expect([normalizeIsbn(text), isValidIsbn(text)]).toEqual([isbn, valid]),
)

test('a distance needs two places on the globe', () => {
  const here = { latitude: 36, longitude: '117' }
  expect(pickupDistanceKm(here, { latitude: 37, longitude: 117 })).toBeCloseTo(111.195, 2)
  expect(pickupDistanceKm(here, here)).toBe(0)
  for (const latitude of [90.5, '', null, 'x'])
    expect(pickupDistanceKm(here, { ...here, latitude })).toBeNull()
})

const lixia = { provinceCode: '37', cityCode: '3701', regionId: 370102 }

test.each([
  [lixia, '山东省济南市历下区'],
  [{ provinceCode: 370000, cityCode: '370100', regionId: 1 }, '山东省济南市'],
  [{ provinceCode: '11', cityCode: '1101', regionId: '110105' }, '北京市朝阳区'],
  [{ ...lixia, cityCode: null }, '山东省'],
  [{ provinceCode: '99', provinceName: '浙江省', cityName: '杭州市', regionName: null }, '浙江省杭州市'],
  [{ ...lixia, regionLabel: '泉城' }, '泉城'],
  [null, ''],
])('the region %o is "%s"', (codes, name) => expect(pickupRegionName(codes)).toBe(name))

test.each([
  ['', '山东省济南市历下区泉城路1号'],
  ['山东省济南市历下区文化路2号', '山东省济南市历下区文化路2号'],
  ['暂无书房地址', ''],
])('the detail "%s" gives the address "%s"', (detail, address) =>
  expect(fullPickupAddress({ ...lixia, addressDetail: '泉城路1号' }, detail)).toBe(address),
)

test('phones and real names are masked once', () => {
  const mobiles = ['13800001234', '138****1234', '138000012345', null]
  expect(mobiles.map(maskMobile)).toEqual(['138****1234', '138****1234', '****', ''])
  expect(['林间', '𠮷', '林*', ' '].map(maskName)).toEqual(['林**', '*', '林*', ''])
  expect(orderBuyerName({ buyerName: '书虫', receiverName: '林间' })).toBe('书虫')
  expect(orderBuyerName({ buyerName: '林间', receiverName: '林间' })).toBe('林**')
})

test.each([
  ['1', null, true],
  [2, '京东快递', false],
  [null, '京东快递', true],
  [undefined, '顺丰', false],
])('mode %o with %o is the platform courier: %s', (deliveryMode, expressCompany, is) =>
  expect(isPlatformOrderLogistics({ deliveryMode, expressCompany })).toBe(is),
)

test('stock and weight are plain positive numbers', () => {
  const stocks = ['01', '1.0', '+1', ' 1', 0, 2147483648, 2147483647]
  expect(stocks.filter(positiveStock)).toEqual([2147483647])
  expect(['0.0005', 0, '', null, '1.', ' 1.25 '].filter(positiveWeight)).toEqual([' 1.25 '])
})

test.each([['["a"," b"]'], ['a, b,'], ['"[\\"a\\",\\"b\\"]"'], [[{ fileId: 'a' }, { url: 'b' }, {}]]])(
  'the picture field %j holds two ids',
  (value) => {
    expect(imageIds(value)).toEqual(['a', 'b'])
    expect(listingImageIds({ productImages: '[]', imageIds: value })).toEqual(['a', 'b'])
  },
)

test.each([
  [100, '100'],
  ['12.50', '12.5'],
  [12.05, '12.05'],
])('a share names the price %o as %s', (price, text) =>
  expect(listingShareTitle('旧书', price)).toBe(`旧书 · ¥${text}快来看看吧`),
)

test.each([
  [{ businessStatus: '3', riskStatus: 2 }, 'closed'],
  [{ businessStatus: 2, riskStatus: '2' }, 'restricted'],
  [{ businessStatus: 2, riskStatus: null }, 'resting'],
  [{}, 'active'],
])('the study %o is %s', (study, state) => expect(roomStatusOf(study)).toBe(state))

test('dates are written in local time, and unreadable ones as each page wants', () => {
  const now = new Date(2024, 2, 7, 23).getTime()
  const moments = ['2024-03-07 09:05:00', '2024-03-06T09:05:00', '2023-03-07 09:05:00', 'soon']
  expect(moments.map((moment) => chatRowTime(moment, now))).toEqual(['09:05', '3-6', '3-7', ''])
  expect(moments.map((moment) => messageTime(moment, now))).toEqual([
    '今天 09:05',
    '3月6日 09:05',
    '2023年3月7日 09:05',
    '',
  ])
  expect([formatDate(now), formatDate(null), monthDay('待定')]).toEqual(['2024-03-07 23:00', '', '待定'])
  expect(['2024-05-06', '2024-05-66', null].map(dayLabel)).toEqual(['5/6', '05/66', ''])
})

test.each([
  [{ targetType: 'order', seller: '1', orderId: 42 }, '', 'orderDetail?role=seller&id=42'],
  [{ businessId: 'S&1', orderId: 42 }, 'afterSale', 'refundApply?afterSaleId=S%261&orderId=42'],
  [{ targetType: 'chat', businessId: 'R1' }, 'order', 'tradeChat?roomId=R1&peerUserId='],
  [{ targetType: 'listing', businessId: 'B', listingId: 'L' }, '', 'productDetail?owner=1&id=L'],
  [{ businessId: 'B' }, 'platform', 'roomStatus?violationId=B'],
  [
    { targetType: 'withdrawal', businessId: 7 },
    '',
    'transactionRecharge?source=personalStudy&distinguish=true&id=7',
  ],
  [{ violationId: 'V' }, 'platform', ''],
  [{ targetType: 'news', businessId: 'B' }, 'order', ''],
])('the notice %o in the list "%s" leads to "%s"', (notice, category, page) =>
  expect(noticeTarget(notice, category).split('/').pop()).toBe(page),
)

test('a closed order wins over the title of its notice', () => {
  const notice = { category: 'order', title: '订单待付款' }
  const notices = [notice, { ...notice, status: 'P7' }, { ...notice, category: 'platform' }, null]
  expect(notices.map((one) => noticeTitle(one, '通知'))).toEqual([
    '订单待支付',
    '订单已取消',
    '订单待付款',
    '通知',
  ])
})
