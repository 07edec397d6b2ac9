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

const named = (names: string[], position: number) => names[position] ?? ''

function codesOf({ type, orderType, nameType, name }: LedgerEntry) {
  return {
    type: Number(type ?? 0),
    orderType: Number(orderType ?? 0),
    nameType: Number(nameType ?? 0),
    ownName: name ?? '',
  }
}

/** What an entry of the user's own account is called. */
export function ledgerName(entry: LedgerEntry) {
  const { type, orderType, nameType, ownName } = codesOf(entry)
  if (orderType === 10) return named(_hehe3, nameType - 1)
  if (type === 3) {
    if (orderType !== 2) return named(_hehe, orderType - 1)
    return nameType === 4 ? ownName : named(_hehegx, nameType)
  }
  if (type === 4) {
    if (nameType === 3) return '书香建设补贴'
    return nameType === 4 ? ownName : named(_hehe2, orderType - 1)
  }
  return type === 8 ? '退款' : named(_balanceDealName, type - 1)
}

/** What an entry of an organisation's account is called. */
export function organizeLedgerName(entry: LedgerEntry) {
  const { type, orderType, nameType, ownName } = codesOf(entry)
  if (nameType === 4) return ownName
  if (type === 1) return orderType === 1 ? named(_hehegx, nameType) : named(_heheOr, orderType - 1)
  if (type === 2) return named(_hehe2Or, orderType - 1)
  return type === 3 ? '退款' : named(_balanceDealNameOr, type - 1)
}
