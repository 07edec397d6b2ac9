import type { LoanSeed } from './loans'

const jinan = {
  collectType: 2,
  transFee: 12,
  addressId: '1',
  address: '山东省济南市历下区文化西路44号3号楼2单元501',
  addressPerson: '阿远',
  addressPhone: '13800000012',
  addressCodes: '37,3701,370102',
} as const
const byPost = { expressCompany: '京东快递', expressOrderId: 'JDVC21345678901' }
const back = { orderType: 2 } as const
const failed = { depositReturnType: 1 }

/** What a loan can meet on its way; 阿远 has one of each. */
const met: Omit<LoanSeed, 'userId'>[] = [
  { status: 2, books: ['飞鸟集'], warehouseCode: '007', age: 0.1, transDistributionType: 1 },
  { status: 3, books: ['红楼梦'], warehouseCode: '007', age: 1, ...jinan, ...byPost },
  // Renewed, with coupons and a deposit.
  {
    status: 4,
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
    freeDepositType: 0,
    depositFee: 86,
  },
  // Scanned at its shelf: the keeper has not seen the code yet.
  {
    status: 4,
    books: ['梦溪笔谈'],
    warehouseCode: '003',
    age: 0.1,
    time: 1,
    warehouseItemType: 3,
    orderVerifyType: 2,
  },
  {
    status: 4,
    books: ['聊斋志异'],
    warehouseCode: '011',
    age: 5,
    time: 14,
    vipType: 3,
    freeLoanFeeType: 2,
    loanActualFee: 0,
    freeDepositType: 2,
    depositFee: 39,
  },
  {
    status: 4,
    books: ['战争与和平', '汤姆·索亚历险记'],
    warehouseCode: '007',
    age: 29.9,
    vipType: 2,
    vipLevelType: 2,
    loanActualFee: 2.4,
    calculatorLoanActualFee: 2.4,
    freeDepositType: 3,
    depositFee: 98,
    items: [{}, { loadFee: 2.4 }],
  },
  { status: 5, books: ['变形记'], warehouseCode: '007', age: 20, ...jinan, ...back },
  { status: 8, books: ['月亮与六便士'], warehouseCode: '007', age: 22, ...back },
  {
    status: 10,
    books: ['基督山伯爵', '儒林外史', '老残游记'],
    warehouseCode: '007',
    age: 25,
    ...back,
    ...failed,
    compensateFee: 28,
    items: [{ checkResult: 3, checkUnqualifiedReason: '3', compensateFee: 28 }, { checkResult: 2 }],
  },
  { status: 12, books: ['警世通言'], warehouseCode: '007', age: 0.5, items: [{ matchStatus: 0 }] },
  {
    status: 13,
    books: ['安娜·卡列尼娜', '木偶奇遇记'],
    warehouseCode: '007',
    age: 60,
    ...back,
    ...failed,
    compensateFee: 6,
    items: [{ checkResult: 3, checkUnqualifiedReason: '2', compensateFee: 6 }],
  },
  { status: 14, books: ['西厢记'], warehouseCode: '007', age: 0.4, ...jinan },
  { status: 16, books: ['古文观止'], warehouseCode: '007', age: 0.3 },
  {
    status: 18,
    books: ['卡拉马佐夫兄弟'],
    warehouseCode: '007',
    age: 40,
    ...back,
    returnOverdueFee: 2.4,
    returnOverdueDay: 4,
  },
  {
    status: 20,
    books: ['茶经'],
    warehouseCode: '003',
    age: 0.01,
    warehouseItemType: 3,
    orderVerifyType: 2,
  },
  // From another pavilion, so it can't be cancelled any more.
  { status: 20, books: ['彷徨'], warehouseCode: '007', age: 2.5, combinedWarehouseCode: '010' },
  { status: 22, books: ['背影'], warehouseCode: '007', age: 3, ...jinan, ...byPost },
  { status: 25, books: ['堂吉诃德'], warehouseCode: '010', age: 14, ...back },
  { status: 26, books: ['镜花缘'], warehouseCode: '006', age: 16, ...back },
  {
    status: 27,
    books: ['啼笑因缘', '罪与罚', '国富论'],
    warehouseCode: '006',
    age: 0.6,
    items: [{}, { matchStatus: 0 }],
  },
  { status: 28, books: ['论语'], warehouseCode: '006', age: 0.7 },
  { status: 29, books: ['泉城旧影'], warehouseCode: '006', age: 0.2, combinedWarehouseCode: '010' },
  // Overdue, and to be returned by courier.
  { status: 4, books: ['三国演义', '呐喊'], warehouseCode: '007', age: 34, ...jinan, ...byPost },
]

/** What waits for the keeper of the first pavilion. */
const toKeep: Omit<LoanSeed, 'warehouseCode'>[] = [
  // The reader has bought the last of the three.
  {
    userId: 'U1009',
    status: 26,
    books: ['封神演义', '唐诗三百首', '孟子'],
    age: 18,
    ...back,
    returnUserPhotoImageId: 'scene-4',
    items: [{}, {}, { status: 6 }],
  },
  { userId: 'U1010', status: 7, books: ['悲惨世界', '呼啸山庄'], age: 21, ...back },
  { userId: 'U1011', status: 9, books: ['哈姆雷特'], age: 24, ...back, items: [{ checkResult: 2 }] },
  { userId: 'U1009', status: 30, books: ['世说新语'], age: 27, ...back, items: [{ checkResult: 1 }] },
  { userId: 'U1010', status: 4, books: ['理想国', '物种起源'], age: 39 },
  { userId: 'U1011', status: 4, books: ['天工开物'], age: 32 },
]

export const loanStates: LoanSeed[] = [
  ...met.map((loan) => ({ userId: 'U1012', ...loan })),
  ...toKeep.map((loan) => ({ warehouseCode: '001', ...loan })),
]
