// @vitest-environment happy-dom
import { expect, test } from 'vitest'
import { activityContent, picturesOf, summaryContent, type PosterActivity } from './posterContent'

type Given = Omit<PosterActivity, 'id'>
const poster = (given: Given) => activityContent({ id: '1', ...given })
const summary = (given: Given) => summaryContent({ id: '1', ...given })

test.each<[Given, string | undefined]>([
  [{ registrationForm: '1', registrationFeeType: '1', registrationFee: 9 }, '免费'],
  [{ registrationForm: 1, registrationFeeType: 2, registrationFee: null }, '¥0元'],
  [{ registrationForm: 2, adultFeeType: 2, adultFeeAmount: 20, childFeeType: 1 }, '大人¥20元，小孩免费'],
  [{ registrationForm: '3', registrationFee: 9 }, undefined],
])('the fee of %j reads %s', (given, fee) => {
  const { rows, signUp } = poster(given)
  expect([rows[3]?.[1], signUp]).toEqual([fee, !!fee])
})

test('pictures stop at three, and the text after them stays', () => {
  expect(picturesOf(poster({ promotionImage: 'a,,b,c,d,e' }))).toHaveLength(3)
  const blocks = [...'abcde'].map((value) => ({ type: 'image', value }))
  const content = summary({ summaryContent: JSON.stringify([...blocks, { type: 'text', value: '完' }]) })
  expect(content.blocks.map(({ value }) => value)).toEqual(['a', 'b', 'c', '完'])
})

test('the place is whole on the poster and short on the summary', () => {
  const place = { province: '山东省', city: null, county: '历下区', address: '泉城路1号' }
  expect([poster(place).rows[2]![1], summary(place).rows[2]![1]]).toEqual([
    '山东省历下区泉城路1号',
    '泉城路1号',
  ])
})

test('an introduction or a summary that is plain text is drawn as it is', () => {
  const text = '[亲子] 周末共读'
  for (const { blocks } of [poster({ activityIntroduction: text }), summary({ summaryContent: text })])
    expect(blocks).toMatchObject([{ type: 'text', value: text }])
})
