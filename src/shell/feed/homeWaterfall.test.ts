import { expect, test } from 'vitest'
import { feedTabs } from './feedTabs'
import {
  advance,
  dateConversion,
  homeWaterfallFields,
  startOfFeed,
  type WaterfallItem,
} from './homeWaterfall'

test.each([
  [new Date(2024, 2, 5, 8, 4, 9, 7).getTime(), '2024-3-5 8:4:9.07'],
  [new Date(2024, 10, 25, 18, 40, 59, 45).getTime(), '2024-11-25 18:40:59.045'],
  ['2024-03-05 00:00:00.120', '2024-3-5 0:0:0.120'],
  ['2024-03-05 08:04:09', '2024-3-5 8:4:9.00'],
  ['', ''],
  [undefined, ''],
  ['soon', ''],
])('the moment %s is sent back as "%s"', (moment, text) => expect(dateConversion(moment)).toBe(text))

const item = (type: WaterfallItem['type'], day: number, activeSortUid: string, more = {}): WaterfallItem => ({
  id: activeSortUid,
  type,
  extendFields: { lastActiveTime: `2024-03-${day} 10:20:30`, activeSortUid, ...more },
})
const place = (fields: object, kind: string) => {
  const all = fields as Record<string, string>
  return [all[`lastQuery${kind}LastActiveTime`], all[`lastQuery${kind}ActiveSortUid`]]
}
const moment = (day: number) => `2024-3-${day} 10:20:30.00`

test('each kind goes on after its own last item, and all that came are counted', () => {
  const tab = feedTabs.tab1
  const first = advance(
    startOfFeed(),
    [item(3, 20, 'BN9'), item('3', 19, 'BN8'), item(5, 19, 'X'), item(8, 18, 'Y')],
    tab,
  )
  const progress = advance(first, [item(7, 17, 'DK1'), item(2, 16, 'BJ1', { lastActiveTime: null })], tab)
  const fields = homeWaterfallFields(3, tab, progress, { time: 17, id: 'XZ1' })
  expect(fields).toMatchObject({ pageNum: 3, homeWaterfallType: '', preTotal: 6 })
  expect(fields).toMatchObject({ lastQueryPersonalListingTime: 17, lastQueryPersonalListingId: 'XZ1' })
  expect(place(fields, 'Note')).toEqual([moment(19), 'BN8'])
  expect(place(fields, 'Punch')).toEqual([moment(17), 'DK1'])
  expect(place(fields, 'CateGory')).toEqual(['', 'BJ1'])
  expect(place(fields, 'Review')).toEqual(['', ''])
})

test.each([
  ['tab9', 9, 'Recording'],
  ['tab10', 10, 'Product'],
] as const)('%s sends its place where that of the titles stands', (key, type, kind) => {
  const progress = advance(startOfFeed(), [item(type, 12, 'A1')], feedTabs[key])
  const fields = homeWaterfallFields(2, feedTabs[key], progress)
  expect(place(fields, 'CateGory')).toEqual([moment(12), 'A1'])
  expect(place(fields, kind)).toEqual([moment(12), 'A1'])
})

test('a campaign moves no activity out of its order', () => {
  const campaign = item(1, 28, 'C1', { activitySource: 'operate' })
  const progress = advance(startOfFeed(), [item(1, 20, 'HD1'), campaign], feedTabs.tab3)
  expect(place(homeWaterfallFields(2, feedTabs.tab3, progress), 'Activity')).toEqual([moment(20), 'HD1'])
})

test('the circle asks for its four kinds at once', () => {
  const fields = homeWaterfallFields(1, feedTabs.tab8, startOfFeed())
  expect(fields).toMatchObject({ homeWaterfallType: '', homeWaterfallTypeArr: '3,4,6,7' })
})
