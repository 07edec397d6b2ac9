import { imageAddress } from '@/foundation/format/images'
import { fixed } from '@/foundation/money'
import { addressOf } from '@/runtime/pages'
import { listingStatus, listingTypes, type Listing } from '@/shell/cards/studyListing'
import { formatDate } from '../../common/dateTexts'
import { goodsDeliveryText } from '../../common/deliveryTexts'

export const goodsTabs = [
  { key: 'selling', name: '转卖中' },
  { key: 'sold', name: '已卖出' },
  { key: 'off', name: '已下架' },
] as const

export type GoodsTab = (typeof goodsTabs)[number]['key']

export const mapListing = (listing: Listing, status: number) => ({
  id: String(listing.id ?? ''),
  status,
  isPlatformOff: status === listingStatus.platformOff,
  canRelist: listing.canRelist === true,
  name: listing.title || '未命名商品',
  price: listing.salePrice ?? '0',
  originalPrice: fixed(listing.originalPrice || 0),
  createTime: formatDate(listing.createTime),
  cover: imageAddress(listing.productImages),
  delivery: goodsDeliveryText(listing),
  bundle: Number(listing.listingType) !== listingTypes.book,
  platformOffReason: listing.platformOffReason || '平台审核下架',
  platformOffTime: formatDate(listing.platformOffTime),
  raw: listing,
})

export type GoodsRow = ReturnType<typeof mapListing>

export type Operation =
  'edit' | 'shareItem' | 'toggleShelf' | 'copyPublish' | 'remove' | 'showPlatformReason' | 'openRoomStatus'

export function rowButtons(row: GoodsRow, tab: GoodsTab) {
  const { isPlatformOff, canRelist } = row
  const buttons: [label: string, operation: Operation, shown: boolean][] = [
    ['编辑', 'edit', !isPlatformOff],
    ['分享', 'shareItem', tab === 'selling'],
    ['下架', 'toggleShelf', tab === 'selling'],
    ['重新上架', 'toggleShelf', tab !== 'selling' && (!isPlatformOff || canRelist)],
    ['复制发布', 'copyPublish', tab === 'sold'],
    ['删除', 'remove', tab === 'off' && !isPlatformOff],
    ['处理原因', 'showPlatformReason', isPlatformOff],
    ['申诉进度', 'openRoomStatus', isPlatformOff],
  ]
  return buttons.filter(([, , shown]) => shown).map(([label, operation]) => ({ label, operation }))
}

/** With `inventory` only the stock is edited; with `relist` saving puts the listing back on sale. */
export const editAddress = ({ id, bundle }: GoodsRow, mode: { inventory?: 1; relist?: 1 } = {}) =>
  bundle
    ? addressOf('pagesstudy/pages/publish', { id, bundle: 1, ...mode })
    : addressOf('pagesstudy/pages/editProduct', { id, ...mode })
