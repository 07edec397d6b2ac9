import { ledgerKind, type LedgerBusiness } from '@/foundation/status/ledgerNames'
import { directions, type Chip, type HistoryFilter } from '../filter/historyFilter'

export interface LedgerFilter extends HistoryFilter {
  orderType?: number
}

/** Refunds belong to every business: their chip asks for a `type`. */
const refunds = 9

const chips = (codes: Record<string, number>): Chip<number>[] =>
  Object.entries(codes).map(([name, value]) => ({ name, value }))

const personal = chips({
  借阅: 1,
  共享: 2,
  赔偿: 3,
  充值: 4,
  提现: 5,
  押金: 6,
  处理: 7,
  退款: refunds,
  新书: 11,
  卡券: 12,
  其它: 10,
  笔记: 14,
  二手书: 15,
  打赏: 16,
  店内借阅: 17,
  活动收入: 19,
  商城订单: 20,
})
const organize = chips({
  共享: 1,
  提现: 2,
  处理: 3,
  赔偿: 4,
  二手书: 5,
  会员: 6,
  书阁: 7,
  充值: 8,
  活动收入: 11,
})

export const businessChips = (organization: boolean) => (organization ? organize : personal)

/** Their entries all go one way, so there is nothing to choose. */
const oneWay: LedgerBusiness[] = [
  'recharge',
  'withdrawal',
  'refund',
  'newBook',
  'card',
  'mallOrder',
  'monthlyFee',
]

/** Only the directions in which the chosen business moves money. */
export function directionChips({ orderType }: LedgerFilter, organization: boolean): typeof directions {
  const { business } = ledgerKind({ orderType }, organization)
  if (!business) return directions
  if (oneWay.includes(business) || (business === 'activity' && !organization)) return directions.slice(0, 1)
  if (business === 'loan' || business === 'inStoreLoan') return directions.slice(0, 2)
  if (business === 'deposit')
    return [directions[0]!, { name: '缴纳', value: 'out' }, { name: '退回', value: 'in' }]
  return directions
}

export function ledgerFields(filter: LedgerFilter, organization: boolean) {
  const { amountLow, amountHigh, dateType = '', orderType = '', direction = 'all' } = filter
  const custom = dateType === 'zidingyi'
  const types = organization ? { all: '', out: 1, in: 2 } : { all: '', out: 3, in: 4 }
  return {
    amountLow,
    amountHigh,
    dateType,
    timeStart: custom ? filter.timeStart : '',
    timeEnd: custom ? filter.timeEnd : '',
    ...(!organization && orderType === refunds
      ? { orderType: '', type: 8 }
      : { orderType, type: types[direction] }),
  }
}
