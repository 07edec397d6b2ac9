import { expect, it } from 'vitest'
import { directionChips, ledgerFields, type LedgerFilter } from '../balance/ledgerFilter'
import { beanFields } from '../beans/beanFilter'
import { emptyFilter, filterFault } from './historyFilter'
import { periodDays } from '@/foundation/format/periods'

const filter = (given: Partial<LedgerFilter>) => ({ ...emptyFilter(), ...given })
const oneDay = { dateType: 'zidingyi', timeStart: '2024-03-05', timeEnd: '2024-03-05' } as const

it.each([
  ['benzhou', '2020-12-28', '2021-01-03'],
  ['shangzhou', '2020-12-21', '2020-12-27'],
  ['shangyue', '2020-12-01', '2020-12-31'],
  ['benjidu', '2021-01-01', '2021-01-03'],
  ['shangjidu', '2020-10-01', '2020-12-31'],
  ['shangnian', '2020-01-01', '2020-12-31'],
] as const)('knows %s on Sunday, 3 January', (dateType, first, last) =>
  expect(periodDays(dateType, new Date(2021, 0, 3))).toEqual([first, last]),
)

it.each([
  [{ amountLow: '50', amountHigh: '50' }, '最低金额需小于最高金额'],
  [{ amountLow: '9', amountHigh: '10' }, undefined],
  [{ amountLow: '10' }, undefined],
  [{ ...oneDay, timeEnd: '2024-03-04' }, '开始时间需小于结束时间'],
  [oneDay, undefined],
])('checks %j', (given, fault) => expect(filterFault(filter(given), '金额')).toBe(fault))

it.each([
  [{ orderType: 9, direction: 'out' }, false, { orderType: '', type: 8 }],
  [{ orderType: 6, direction: 'in' }, false, { orderType: 6, type: 4 }],
  [{ orderType: 11, direction: 'in' }, true, { orderType: 11, type: 2 }],
  [oneDay, false, oneDay],
  [{ ...oneDay, dateType: 'benyue' }, false, { timeStart: '', timeEnd: '' }],
] as const)('asks the ledger for %j', (given, organization, fields) =>
  expect(ledgerFields(filter(given), organization)).toMatchObject(fields),
)

it.each([
  [17, false, '全部,支出'],
  [6, false, '全部,缴纳,退回'],
  [11, false, '全部'],
  [11, true, '全部,支出,收入'],
  [7, true, '全部'],
])('offers the directions of business %d', (orderType, organization, names) =>
  expect(
    directionChips(filter({ orderType }), organization)
      .map(({ name }) => name)
      .join(),
  ).toBe(names),
)

it.each([
  [{}, { type: '' }],
  [{ amountLow: '50' }, { type: '', amounts: '50_' }],
  [
    { ...oneDay, direction: 'in' },
    { type: 4, dates: '2024-03-05 00:00:00_2024-03-05 23:59:59' },
  ],
] as const)('asks the beans for %j', (given, fields) => expect(beanFields(filter(given))).toEqual(fields))
