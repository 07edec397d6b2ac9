import { fetchTypes, type BookWarehouse } from '@/foundation/records/bookWarehouse'

interface Words {
  text: string
  strong?: boolean
}

export const takesFromLattices = ({ borrowPositionType }: Pick<BookWarehouse, 'borrowPositionType'>) =>
  Number(borrowPositionType) === 1

const all: Words = { text: '全部', strong: true }
const confirmBelow: Words = { text: '图书取出后，并点击下方，【我已取书】按钮' }

/** The notice for a pavilion's pick-up check. */
export function takeNotice(orderFetchType: number) {
  if (orderFetchType === fetchTypes.notAtAll) return ''
  return orderFetchType === fetchTypes.byScan
    ? '取书时请主动告知书阁管理员，并让管理员扫码确认您的订单'
    : '取书时请主动告知书阁管理员并出示您的订单'
}

/** What the reader does next at the pavilion. `free`: no keeper has to scan anything first. */
export function takeInstruction(
  pavilion: Pick<BookWarehouse, 'borrowPositionType' | 'borrowBookPosition'>,
  free: boolean,
  haveDoors: boolean,
): Words[] {
  if (!free) return [{ text: '出示下方二维码，书阁管理员扫码后，获取图书所在位置' }]
  if (!takesFromLattices(pavilion)) {
    const place = pavilion.borrowBookPosition ? `"${pavilion.borrowBookPosition}"` : '取书位置'
    return [{ text: `到达${place}，将` }, all, confirmBelow]
  }
  if (!haveDoors) return [{ text: '到达书架，从指定格子将' }, all, confirmBelow]
  return [
    { text: '到达智能书柜，点击“一键开门”按钮，从指定格子将' },
    all,
    { text: '图书取出后并' },
    { text: '关好柜门', strong: true },
    { text: '，确认图书已全部拿到' },
  ]
}
