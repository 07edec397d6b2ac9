import { afterAll, beforeAll, expect, it, vi } from 'vitest'
import { rowValue } from './detailRows'
import { daysLate, lentOrderState, listedState, returnPlace, type KeeperLoan } from './keeperLoan'
import { loanTables } from './loanTables'
import { bareMoment } from './orderTabs'

beforeAll(() => void vi.useFakeTimers({ now: new Date(2024, 2, 5, 9, 7, 3) }))
afterAll(() => void vi.useRealTimers())

it.each([
  // order, grace, days late, in the detail, in the list
  [{ status: 4, deadline: '2024-03-05 08:00:00' }, 0, 0, '借阅中', '借阅逾期'],
  [{ status: '4', deadline: '2024-03-04 23:59:59' }, 3, 1, '借阅中', '借阅逾期'],
  [{ status: 4, deadline: '2024-03-02 23:00:00' }, 3, 3, '借阅逾期', '借阅逾期'],
  [{ status: 4, finishTime: '2024-03-04 10:00:00' }, 0, 1, '借阅逾期', '借阅中'],
  [{ status: 7, deadline: '2024-02-04 10:00:00' }, 3, 30, '待核验', '待核验'],
  [{ status: 16, deadline: null }, 0, 0, '借阅中', '已支付'],
  [{ status: 30 }, 0, 0, '核验完成', '核验完成'],
  [{ status: null }, 0, 0, '', ''],
])('%j with %i days of grace', (given, grace, late, detail, listed) => {
  const order: KeeperLoan = { id: '1', ...given }
  expect([daysLate(order), lentOrderState(order, grace).name, listedState(order).name]).toEqual([
    late,
    detail,
    listed,
  ])
})

it('names the present without leading zeros', () => expect(bareMoment()).toBe('2024-3-5 9:7:3'))

it.each([
  ['1', '001-3-2FL', '3-2FL'],
  [3, null, '书篮'],
  [2, '一楼-吧台', '一楼-吧台'],
  [null, '001-3-2FL', ''],
])('return place of kind %s', (returnPositionType, returnPosition, shown) =>
  expect(returnPlace({ returnPositionType, returnPosition })).toBe(shown),
)

it.each<[string, object, string]>([
  ['用户', { userName: '林间', shareBookNo: '123' }, '(123)林间'],
  ['书阁', { warehouseCode: '001' }, '泉城路书阁'],
  ['书阁', { warehouseCode: '077' }, '077'],
  ['续借时长', { renewalsTime: 0 }, '0天'],
  ['续借时长', { renewalsTime: null }, ''],
  ['核验异常数量', { status: '13', checkUnqualified: '1', checkWarnNum: '2' }, '3'],
  ['核验异常数量', { status: 7, checkUnqualified: 1, checkWarnNum: 2 }, '1'],
  ['所需押金', { depositFee: 1234.5 }, '1,234.50元'],
  ['折扣', { discount: 0.85 }, '8.50折'],
  ['折扣', { discount: '1' }, '全额'],
  [
    '费用合计',
    {
      loanActualFee: '4.1',
      transFee: null,
      compensateFee: 12.2,
      returnOverdueFee: 6,
      couponReadTotalMoney: 2,
    },
    '20.30元',
  ],
  ['费用合计', {}, '0.00元'],
])('%s of %j', (label, given, shown) => {
  const order: KeeperLoan = { id: '1', ...given }
  const rows = Object.values(loanTables(order, [{ warehouseCode: '001', warehouse: '泉城路书阁' }])).flat()
  expect(
    rowValue(
      order,
      rows.find((row) => row.label === label)!,
    ),
  ).toBe(shown)
})
