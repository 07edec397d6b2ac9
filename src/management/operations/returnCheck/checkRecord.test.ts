import { expect, it } from 'vitest'
import type { ListedCopy } from '../loans/keeperLoan'
import { batchCheck, batchGap, singleGap } from './checkRecord'

const itemCheckBeans = [{ problemType: '2', imgGroupId: 'photo' }]
const checkOf = (...orderItemCategories: ListedCopy[]) => batchCheck({ id: '1', orderItemCategories })

it.each<[ListedCopy[], string | undefined, string | undefined]>([
  [
    [{ checkResult: '1' }, { checkResult: 2 }, { checkResult: '3', compensateFee: 5, itemCheckBeans }],
    undefined,
    undefined,
  ],
  [[{}, {}, { status: '7' }], '图书中第2本核验结果未填写，请检查后再操作!', undefined],
  [
    [
      { checkResult: 3, compensateFee: '0.00' },
      { checkResult: 3, compensateFee: 5 },
    ],
    '图书中第1本损坏赔偿结果未填写，请检查后再操作!',
    '订单中存在未填写赔偿金额的图书!',
  ],
  [
    [
      { checkResult: 3, compensateFee: 5 },
      { checkResult: 3, status: 7 },
    ],
    '图书中第1本核验结果核验问题未填写，请检查后再操作!',
    '订单中存在未填写核验问题的图书',
  ],
])('what is missing in %j', (rows, single, batch) => {
  expect(singleGap(checkOf(...rows))).toBe(single)
  expect(batchGap([checkOf({ checkResult: 1 }), checkOf(...rows)])?.text).toBe(batch)
})

it('sends a pass without the problems and the reason of an earlier compensation', () => {
  const found = { itemCheckBeans, checkUnqualifiedReason: 3 }
  const check = checkOf(
    { ...found, checkResult: '1', compensateFee: 0, deleteCheckHistoryIds: ',7' },
    { checkResult: '1' },
    { ...found, checkResult: 3, compensateFee: 9, deleteCheckHistoryIds: ',8,9' },
  )
  expect(check).toMatchObject({
    deleteCheckHistoryIds: ',7,,8,9',
    returnCheckItemBeans: [
      { itemCheckBeans: [], compensateReasion: '', compensateFee: '', dealType: '0' },
      {},
      { itemCheckBeans, compensateReasion: 3, compensateFee: 9 },
    ],
  })
})
