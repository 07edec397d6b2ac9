// @vitest-environment happy-dom
import { expect, test } from 'vitest'
import { time } from '@/foundation/format/dates'
import { couponRules } from './coupons/couponCampaign'
import { activityEntryOptions } from './entry'
import { plansByKind, ruleText } from './freeCentre/freePlans'
import { elapsedText } from './gift/receipt'
import { groupPhase, jindu, nameTM, threeTiers } from './groupBuys/groupProgress'
import { byMonth } from './list/months'
import { formatBenefitExpiry } from './shared/readingBenefit'

test.each([
  [
    { scene: 'url%3Dreading_benefit%26entry%3Da%3Db%26x', url: 'old' },
    { url: 'reading_benefit', entry: 'a=b' },
  ],
  [{ from: 'share' }, { entry: 'friend' }],
  [{ from: 'share', entry: 'scan' }, { entry: 'scan' }],
  [{ scene: '%E4%zz', id: '7' }, {}],
])('the query %j gains %j', (query, gained) => {
  expect(activityEntryOptions(query)).toEqual({ ...query, ...gained })
})

test.each([
  ['2025-03-05 23:59:59', '2025年3月5日'],
  ['2025.12.31', '2025年12月31日'],
  ['3月31日', `${new Date().getFullYear()}年3月31日`],
  ['月底', '月底'],
  [null, ''],
])('the expiry %j reads %j', (text, read) => expect(formatBenefitExpiry(text)).toBe(read))

const usual = ['每位用户可参与领取阅读券1次。']
test.each([
  [JSON.stringify(JSON.stringify({ ruleRemark: ['甲', '', null, '乙'] })), ['甲', '乙']],
  [{ ruleRemark: '甲\r\n \n乙' }, ['甲', '乙']],
  ['{"ruleRemark":" "}', usual],
  ['{不是JSON}', usual],
  ['null', usual],
])('the settings %j give the rules %j', (config, lines) => expect(couponRules(config)[0]![1]).toEqual(lines))

test('the prize has several names in the settings', () => {
  expect(couponRules({ prizeRemark: '', awardRemark: '甲', rewardRemark: '乙' })[1]![1]).toEqual(['甲'])
})

test.each([
  ['{"ruleRemark":"&ldquo;满&rdquo;&lt;b&gt;"}', '“满”<b>'],
  ['<b>限{1}次</b> &xyz;', '<b>限{1}次</b> &xyz;'],
  ['{"other":1}', ''],
  [null, ''],
])('the free-centre rules %j read %j', (config, text) => expect(ruleText(config)).toBe(text))

test('the last plan with prizes stands for every kind that it names', () => {
  const activityPrizeBeanList = [{ id: 'P' }]
  const found = plansByKind([
    { id: 'first', url: '免费中心阅读券', activityPrizeBeanList },
    { id: 'both', url: '免费中心阅读券/免费中心新书', activityPrizeBeanList, newBookImgId: 'a,b' },
    { id: 'bare', url: '免费中心阅读券', activityPrizeBeanList: [] },
  ])
  expect(found).toMatchObject({ yueduq: { id: 'both' }, xinshu: { id: 'both', newBookImgId: ['a', 'b'] } })
  expect(found.shuxianbt).toBeUndefined()
})

test.each([
  [[5, 10, 20], 2, 0, 116],
  [[5, 10, 20], 5, 1, 340],
  [[5, 10, 20], 15, 2, 530.5],
  [[5, 10, 20], 20, 3, 627],
  [[10], 3, 2, 505.1],
  [[4, 8], 0, 1, 340],
  [[], 3, 3, 0],
])(
  'with the tiers %j and %i buyers the next tier is %i and the bar %f long',
  (counts, count, next, width) => {
    expect(jindu(threeTiers(counts.map((maxEqualCount) => ({ maxEqualCount }))), count)).toEqual({
      next,
      width,
    })
  },
)

test.each([
  ['3', '2999-01-01 00:00:00.0', 'upcoming'],
  [4, '2020-01-01 00:00:00', 'running'],
  [2, null, 'failed'],
  ['5', null, 'cancelled'],
  [9, null, undefined],
])('a group of status %j that starts at %s is %s', (status, groupStartTime, phase) => {
  expect(groupPhase({ status, groupStartTime })).toBe(phase)
})

test('names are masked by their length', () => {
  expect(['林间', '陈店长', '小满妈妈', '一二三四五六😀', null].map(nameTM)).toEqual([
    '林间',
    '陈*长',
    '小满*妈',
    '一二***六😀',
    '',
  ])
})

test('a month stays one group wherever its campaigns stand', () => {
  const days = ['2022-06-19', '2022-05-20', '2022-06-01', undefined]
  const months = byMonth(days.map((showStartTime, at) => ({ id: `${at}`, url: '', showStartTime })))
  expect(months.map(([month, plans]) => [month, plans.map(({ id }) => id).join()])).toEqual([
    ['2022-06', '0,2'],
    ['2022-05', '1'],
    [time('', 'day').slice(0, 7), '3'],
  ])
})

test.each([
  ['2025-03-02 07:00:00', '3天'],
  ['2025-03-05 09:20:00', '2小时'],
  ['2025-03-05 11:59:40', '1分钟'],
  [null, ''],
])('a gift received at %s is %j old', (receiveTime, text) => {
  expect(elapsedText(receiveTime, new Date(2025, 2, 5, 12).getTime())).toBe(text)
})
