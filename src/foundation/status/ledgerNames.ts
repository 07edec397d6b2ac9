import type { Code } from './orderStates'

/** Personal entries, by type - 1. */
export const _balanceDealName = ['交押金', '退押金', '支出', '共享收入', '充值', '提现', '充值赠送']

/** Personal expenses, by orderType - 1. */
export const _hehe = [
  '借阅支出',
  '共享支出',
  '赔偿支出',
  '充值',
  '提现',
  '缴纳押金',
  '处理支出',
  '充值赠送',
  '退款',
  '其它',
  '新书购买',
  '卡券购买',
  '会员购买',
  '笔记支出',
  '二手书购买',
  '打赏支出',
  '店内借阅支出',
  '书阁分成',
  '活动收入',
  '商城订单',
]

/** Personal incomes, by orderType - 1. */
export const _hehe2 = [
  '',
  '共享收入',
  '赔偿收入',
  '',
  '提现',
  '退回押金',
  '处理收入',
  '',
  '',
  '',
  '',
  '',
  '会员收入',
  '笔记收入',
  '二手书收入',
  '打赏收入',
  '',
  '书阁分成收入',
  '活动收入',
]

/** Coupon packages, by nameType - 1. */
export const _hehe3 = ['券包支出']

/** Expenses of share orders, by nameType. */
export const _hehegx = ['共享支出', '共享支出', '共享单运费支出']

/** Entries of an organisation, by type - 1. */
export const _balanceDealNameOr = ['', '', '', '充值', '充值赠送', '提现']

/** Expenses of an organisation, by orderType - 1. */
export const _heheOr = ['共享支出', '', '处理支出', '赔偿支出', '二手书购买', '会员购买', '月付扣费']

/** Incomes of an organisation, by orderType - 1. */
export const _hehe2Or = [
  '共享收入',
  '',
  '处理收入',
  '赔偿收入',
  '二手书收入',
  '会员收入',
  '',
  '充值',
  '充值赠送',
  '',
  '活动收入',
]

export interface LedgerEntry {
  type?: Code
  orderType?: Code
  nameType?: Code
  /** The entry's own name, where it has one. */
  name?: string | null
}

/** How an entry has moved the money, by type - 1: of a user, and of an organisation. */
const types = [
  'depositPaid',
  'depositBack',
  'expense',
  'income',
  'recharge',
  'withdrawal',
  'bonus',
  'refund',
] as const
const organizeTypes = ['expense', 'income', 'refund', 'recharge', 'bonus', 'withdrawal'] as const

/** What the money was for, by orderType - 1. */
const businesses = [
  'loan',
  'share',
  'compensation',
  'recharge',
  'withdrawal',
  'deposit',
  'handling',
  'bonus',
  'refund',
  'couponPackage',
  'newBook',
  'card',
  'membership',
  'note',
  'usedBook',
  'tip',
  'inStoreLoan',
  'profitShare',
  'activity',
  'mallOrder',
] as const
const organizeBusinesses = [
  'share',
  'withdrawal',
  'handling',
  'compensation',
  'usedBook',
  'membership',
  'monthlyFee',
  'recharge',
  'bonus',
  'profitShare',
  'activity',
] as const

export type LedgerBusiness = (typeof businesses | typeof organizeBusinesses)[number]

/** An entry's `type` and `orderType` in words, as users and organisations have different codes. */
export const ledgerKind = ({ type, orderType }: LedgerEntry, organization = false) => ({
  type: (organization ? organizeTypes : types)[Number(type) - 1],
  business: (organization ? organizeBusinesses : businesses)[Number(orderType) - 1],
})

/** `first` is the code of the first name. */
const named = (names: string[], code: Code, first = 1) => names[Number(code ?? 0) - first] ?? ''

/** Nothing where the codes give the name. */
const ownName = ({ nameType, name }: LedgerEntry) => (Number(nameType) === 4 ? (name ?? '') : undefined)

/** What an entry of the user's own account is called. */
export function ledgerName(entry: LedgerEntry) {
  const { type, business } = ledgerKind(entry)
  if (business === 'couponPackage') return named(_hehe3, entry.nameType)
  if (type === 'expense') {
    if (business !== 'share') return named(_hehe, entry.orderType)
    return ownName(entry) ?? named(_hehegx, entry.nameType, 0)
  }
  if (type === 'income') {
    if (Number(entry.nameType) === 3) return '书香建设补贴'
    return ownName(entry) ?? named(_hehe2, entry.orderType)
  }
  return type === 'refund' ? '退款' : named(_balanceDealName, entry.type)
}

/** What an entry of an organisation's account is called. */
export function organizeLedgerName(entry: LedgerEntry) {
  const { type, business } = ledgerKind(entry, true)
  const name = ownName(entry)
  if (name !== undefined) return name
  if (type === 'expense')
    return business === 'share' ? named(_hehegx, entry.nameType, 0) : named(_heheOr, entry.orderType)
  if (type === 'income') return named(_hehe2Or, entry.orderType)
  return type === 'refund' ? '退款' : named(_balanceDealNameOr, entry.type)
}
