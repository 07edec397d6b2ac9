import { collectTypes } from '@/foundation/records/collectTypes'
import { depositWaivers, loanDirections, orderedBy, pickUp, verifyTypes } from '@/loans/shared/loanCodes'
import { checkResults, loanItemStatus } from '@/loans/shared/loanOrderItem'
import { loanStatus } from '@/loans/shared/loanStatus'
import { chargeTypes, vipTypes } from '@/payment/feeCalculateDetail'
import type { LoanSeed } from './loans'

const jinan = {
  collectType: collectTypes.courier,
  transFee: 12,
  addressId: '1',
  address: '山东省济南市历下区文化西路44号3号楼2单元501',
  addressPerson: '阿远',
  addressPhone: '13800000012',
  addressCodes: '37,3701,370102',
} as const
const byPost = { expressCompany: '京东快递', expressOrderId: 'JDVC21345678901' }
const back = { orderType: loanDirections.returning } as const

/** What a loan can meet on its way; 阿远 has one of each. */
const met: Omit<LoanSeed, 'userId'>[] = [
  {
    status: loanStatus.matching,
    books: ['飞鸟集'],
    warehouseCode: '007',
    age: 0.1,
    transDistributionType: pickUp.onNotice,
  },
  { status: loanStatus.delivering, books: ['红楼梦'], warehouseCode: '007', age: 1, ...jinan, ...byPost },
  // Renewed, with coupons, waived freight and a deposit.
  {
    status: loanStatus.onLoan,
    books: ['西游记', '水浒传'],
    warehouseCode: '007',
    age: 12,
    ...jinan,
    expressCompany: '顺丰速运',
    expressOrderId: 'SF1098765432100',
    transFeeType: 3,
    renewalsTime: 10,
    renewalsFee: 1.2,
    couponReadTotalMoney: 2,
    freeDepositType: depositWaivers.none,
    depositFee: 86,
  },
  // Scanned at its shelf: the keeper has not seen the code yet.
  {
    status: loanStatus.onLoan,
    books: ['梦溪笔谈'],
    warehouseCode: '003',
    age: 0.1,
    time: 1,
    warehouseItemType: orderedBy.scan,
    orderVerifyType: verifyTypes.awaitsScan,
  },
  {
    status: loanStatus.onLoan,
    books: ['聊斋志异'],
    warehouseCode: '011',
    age: 5,
    time: 14,
    vipType: vipTypes.internal,
    freeLoanFeeType: chargeTypes.waived,
    loanActualFee: 0,
    freeDepositType: depositWaivers.internal,
    depositFee: 39,
  },
  // A member of the second level pays for children's books.
  {
    status: loanStatus.onLoan,
    books: ['战争与和平', '汤姆·索亚历险记'],
    warehouseCode: '007',
    age: 29.9,
    vipType: vipTypes.member,
    vipLevelType: 2,
    loanActualFee: 2.4,
    calculatorLoanActualFee: 2.4,
    freeDepositType: depositWaivers.member,
    depositFee: 98,
    items: [{}, { loadFee: 2.4 }],
  },
  { status: loanStatus.toCollect, books: ['变形记'], warehouseCode: '007', age: 20, ...jinan, ...back },
  { status: loanStatus.checkSaved, books: ['月亮与六便士'], warehouseCode: '007', age: 22, ...back },
  {
    status: loanStatus.toCompensate,
    books: ['基督山伯爵', '儒林外史', '老残游记'],
    warehouseCode: '007',
    age: 25,
    ...back,
    compensateFee: 28,
    items: [
      { checkResult: checkResults.failed, checkUnqualifiedReason: '3', compensateFee: 28 },
      { checkResult: checkResults.warned },
    ],
  },
  {
    status: loanStatus.notFound,
    books: ['警世通言'],
    warehouseCode: '007',
    age: 0.5,
    items: [{ matchStatus: 0 }],
  },
  {
    status: loanStatus.done,
    books: ['安娜·卡列尼娜', '木偶奇遇记'],
    warehouseCode: '007',
    age: 60,
    ...back,
    compensateFee: 6,
    items: [{ checkResult: checkResults.failed, checkUnqualifiedReason: '2', compensateFee: 6 }],
  },
  { status: loanStatus.found, books: ['西厢记'], warehouseCode: '007', age: 0.4, ...jinan },
  { status: loanStatus.paid, books: ['古文观止'], warehouseCode: '007', age: 0.3 },
  {
    status: loanStatus.returnOverdueToo,
    books: ['卡拉马佐夫兄弟'],
    warehouseCode: '007',
    age: 40,
    ...back,
    returnOverdueFee: 2.4,
    returnOverdueDay: 4,
  },
  {
    status: loanStatus.toTake,
    books: ['茶经'],
    warehouseCode: '003',
    age: 0.01,
    warehouseItemType: orderedBy.scan,
    orderVerifyType: verifyTypes.awaitsScan,
  },
  // From another pavilion, so it can't be cancelled any more.
  {
    status: loanStatus.toTake,
    books: ['彷徨'],
    warehouseCode: '007',
    age: 2.5,
    combinedWarehouseCode: '010',
  },
  // Delivered.
  { status: 22, books: ['背影'], warehouseCode: '007', age: 3, ...jinan, ...byPost },
  { status: loanStatus.toBring, books: ['堂吉诃德'], warehouseCode: '010', age: 14, ...back },
  { status: loanStatus.brought, books: ['镜花缘'], warehouseCode: '006', age: 16, ...back },
  {
    status: loanStatus.partlyFound,
    books: ['啼笑因缘', '罪与罚', '国富论'],
    warehouseCode: '006',
    age: 0.6,
    items: [{}, { matchStatus: 0 }],
  },
  // To be looked into.
  { status: 28, books: ['论语'], warehouseCode: '006', age: 0.7 },
  {
    status: loanStatus.inTransfer,
    books: ['泉城旧影'],
    warehouseCode: '006',
    age: 0.2,
    combinedWarehouseCode: '010',
  },
  // Overdue, and to be returned by courier.
  {
    status: loanStatus.onLoan,
    books: ['三国演义', '呐喊'],
    warehouseCode: '007',
    age: 34,
    ...jinan,
    ...byPost,
  },
]

/** What waits for the keeper of the first pavilion. */
const toKeep: Omit<LoanSeed, 'warehouseCode'>[] = [
  // The reader has bought the last of the three.
  {
    userId: 'U1009',
    status: loanStatus.brought,
    books: ['封神演义', '唐诗三百首', '孟子'],
    age: 18,
    ...back,
    returnUserPhotoImageId: 'scene-4',
    items: [{}, {}, { status: loanItemStatus.leftOut }],
  },
  { userId: 'U1010', status: loanStatus.returned, books: ['悲惨世界', '呼啸山庄'], age: 21, ...back },
  {
    userId: 'U1011',
    status: loanStatus.checkCommitted,
    books: ['哈姆雷特'],
    age: 24,
    ...back,
    items: [{ checkResult: checkResults.warned }],
  },
  {
    userId: 'U1009',
    status: loanStatus.checked,
    books: ['世说新语'],
    age: 27,
    ...back,
    items: [{ checkResult: checkResults.passed }],
  },
  { userId: 'U1010', status: loanStatus.onLoan, books: ['理想国', '物种起源'], age: 39 },
  { userId: 'U1011', status: loanStatus.onLoan, books: ['天工开物'], age: 32 },
]

export const loanStates: LoanSeed[] = [
  ...met.map((loan) => ({ userId: 'U1012', ...loan })),
  ...toKeep.map((loan) => ({ warehouseCode: '001', ...loan })),
]
