import { expect, test } from 'vitest'
import { goodsPrice, playingTime, usedPrice } from './cardTexts'
import { toFeedCard } from './feedCard'
import type { WaterfallFields, WaterfallItem } from './homeWaterfall'

const picture = (id: string) => expect.stringMatching(new RegExp(`imageId=${id}$`))

test.each<[string, WaterfallItem, object]>([
  [
    'an activity with its first picture',
    { id: '1', type: '1', extendFields: { activityName: '夜读会', promotionImage: 'a,b' } },
    { type: 1, title: '夜读会', imgUrl: picture('a') },
  ],
  [
    'a title without a small cover',
    { id: '1', type: 2, extendFields: { categoryName: '茶馆', smallImgId: '', frontImgId: 'f' } },
    { title: '茶馆', imgUrl: picture('f') },
  ],
  ['a title without any cover', { id: '1', type: 2, extendFields: { categoryName: '茶馆' } }, { imgUrl: '' }],
  [
    'a review with the cover of its title',
    { id: '1', type: 4, imageId: 'c', categoryName: '茶馆', author: '老舍', extendFields: { comment: '好' } },
    { title: '好', imgUrl: picture('c'), categoryName: '茶馆', author: '老舍' },
  ],
  [
    'an excerpt without words of its own',
    { id: '1', type: 6, extendFields: { imageId: 'p', categoryName: '茶馆' } },
    { title: '-摘自《茶馆》' },
  ],
  [
    'a silent clock-in',
    { id: '1', type: 7, extendFields: { bookName: '茶馆', readTime: 30 } },
    { title: '阅读《茶馆》 30分钟' },
  ],
  [
    'a silent clock-in on two books that have their marks',
    { id: '1', type: 7, extendFields: { bookName: '《茶馆》@@@@《边城》', readTime: '30' } },
    { title: '阅读《茶馆》，《边城》 30分钟' },
  ],
  [
    'a recording with a picture of its own',
    { id: '1', type: 9, imageId: 'i', categoryName: '茶馆', extendFields: { recordImage: 'r' } },
    { title: '茶馆', imgUrl: picture('r') },
  ],
  [
    'goods',
    { id: '1', type: 10, imageId: 'g,h', productName: '书签' },
    { title: '书签', imgUrl: picture('g') },
  ],
  [
    'a listing of which little is known',
    { id: '1', type: '11', imageId: '["l"]', extendFields: { salePrice: 9.9 } },
    {
      title: '闲置商品',
      imgUrl: picture('l'),
      study: expect.objectContaining({ salePrice: '9.90', originalPrice: '0.00', bookstoreName: '个人书房' }),
    },
  ],
])('%s', (_name, item, card) => expect(toFeedCard(item)).toMatchObject(card))

test.each<[WaterfallFields, string]>([
  [{ qualifiedStock: 2, qualifiedFrozen: 1, extremelyNewStock: 5 }, '10.00'],
  [{ qualifiedStock: 1, qualifiedFrozen: 1, relativelyNewStock: 1 }, '13.00'],
  [{ extremelyNewStock: 1 }, '16.00'],
  [{}, '20.00'],
])('the used price follows the cheapest copy in stock: %o', (stock, price) => {
  const discounts = [0.8, 0.65, 0.5, 1].map((disCount, id) => ({ id, name: '', disCount }))
  expect(usedPrice({ secondPrice: 20, ...stock }, discounts)).toBe(price)
  expect(usedPrice({ secondPrice: 20, ...stock }, [])).toBe('')
})

test('small texts', () => {
  expect([125, '59', -3, undefined].map((audioDuration) => playingTime({ audioDuration }))).toEqual([
    '02:05',
    '00:59',
    '00:00',
    '00:00',
  ])
  expect(goodsPrice({ cashPrice: 9.9, pointsRequired: 100, isPointsExchange: 1 })).toBe('9.90（100积分）')
  expect(goodsPrice({ cashPrice: '9.9', pointsRequired: 100, isPointsExchange: 2 })).toBe('9.90')
})

test.each([1, 2, 3, 4, 5, 6, 7, 8, 9, 10, 11])(
  'a card of type %i without texts has a plain title',
  (type) => {
    const texts = '"categoryName":null,"comment":null,"activityName":null,"productName":null'
    const { title } = toFeedCard(JSON.parse(`{"id":"1","type":${type},${texts},"extendFields":{${texts}}}`))
    expect(title).not.toMatch(/null|undefined/)
  },
)
