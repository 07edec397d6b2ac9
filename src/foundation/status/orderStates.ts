import { colors } from '@/theme/tokens'

/** A status or kind as it arrives in a record. */
export type Code = number | string | null | undefined

/** Loan orders, by status - 1. */
export const _statusList = [
  '待支付',
  '配书中',
  '送书中',
  '借阅中',
  '还书中',
  '还书中',
  '待核验',
  '核验中',
  '核验中',
  '待赔偿',
  '已取消',
  '配书失败',
  '已完成',
  '配书成功',
  '核验中',
  '已支付',
  '待补缴',
  '待补缴',
  '送书中',
  '待自取',
  '送书中',
  '已送达',
  '已送达',
  '已送达',
  '待自送',
  '已送达',
  '部分配书失败',
  '待核实',
  '调配中',
  '核验中',
]

/** New-book orders, by status - 1. */
export const _statusListNew = ['待支付', '', '调配中', '送书中', '已完成', '已取消', '已支付']

/** Purchases of used copies, by status - 1. */
export const _statusListSecond = [
  '待支付',
  '已支付',
  '配书中',
  '配书成功',
  '快递中',
  '快递中',
  '已完成',
  '待自取',
  '已取消',
  '配书失败',
  '部分配书失败',
]

/** Group-buy orders, by status - 1. */
export const _statusListGroup = [
  '待支付',
  '拼团中',
  '调配中',
  '送书中',
  '已完成',
  '已取消',
  '已支付',
  '拼团失败',
  '待自取',
]

/** Purchases of reading cards, by status - 1. */
export const _statusListCard = ['待支付', '待配货', '待开票', '待配送', '配送中', '已完成', '已取消']

/** In-store loans, by status - 1. */
export const _statusListFind = ['在借', '已完成']

/** Membership cards, by type - 1. */
export const _statusVipCard = ['季卡', '半年卡', '年卡', '月卡']

/** Review grades, by (rating - 2) / 2. */
export const _statusBookReview = ['极不推荐', '不推荐', '推荐', '比较推荐', '强烈推荐']

/** The exact states of a share order, by status. */
export const _orderStatus = [
  '待支付',
  '已支付',
  '待取/送书',
  '待核验',
  '待提交',
  '待审核',
  '已驳回',
  '已审核',
  '已打签',
  '共享中',
  '共享结束',
  '已取消',
  '核验失败',
  '已送达',
  '待取书',
  '已取书',
]

/** What the sharer reads about a share order, by status. */
export const _orderStatusq = [
  '待支付',
  '快递中',
  '待取/送书',
  '核验中',
  '核验中',
  '核验中',
  '核验中',
  '待上架',
  '待上架',
  '共享中',
  '共享结束',
  '已取消',
  '核验失败',
  '已送达',
  '已送达',
  '已送达',
  '已送达',
]

/** Handling of a book that was not accepted, by state - 1. */
export const deal_status = ['待审核', '待处理', '已处理', '待确认']

export interface PavilionBadge {
  /** Picture under the server's static address. */
  img: string
  name: string
  color: string
}

/** What kind of pavilion it is, when that matters to readers; an empty text for an ordinary one. */
export function _shugeBiaoshi(
  pavilion: { warehouseType?: Code; warehouseClassType?: Code } | null | undefined,
): PavilionBadge | '' {
  if (Number(pavilion?.warehouseType) === 4) {
    return { img: '/homeImg/warehousesishu.png', name: '内部', color: colors.brand.DEFAULT }
  }
  if (Number(pavilion?.warehouseClassType) === 2) {
    return { img: '/homeImg/warehouseert.png', name: '儿童', color: colors.price.DEFAULT }
  }
  return ''
}
