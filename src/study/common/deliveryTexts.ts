import { fixed } from '@/foundation/money'
import { deliveryLine, freightWords, type Delivery } from '@/shell/cards/studyListing'

// Each page has its own wording; that of the cards is `personalStudyDelivery`.

const freight = ({ fixedFreight }: Delivery) => fixed(Number(fixedFreight) || 0)

const detailWays: Record<string, string> = { 1: '支持快递', 2: '仅自提', 3: '支持快递、自提' }

/** The listing's page: the ways it can be had, and its freight. */
export const detailDeliveryText = ({ deliveryType }: Delivery) => detailWays[String(deliveryType)] ?? ''

export const detailFreightText = (listing: Delivery) =>
  freightWords(listing, { 2: '运费到付', 3: `运费 ¥${freight(listing)}`, 4: '无需邮寄', other: '包邮' })

/** A row of the seller's goods. */
export const goodsDeliveryText = (listing: Delivery) =>
  deliveryLine(listing, '仅支持自提', {
    1: '快递包邮',
    2: '运费到付',
    3: `固定邮费 ¥${listing.fixedFreight || 0}`,
    4: '无需邮寄',
    other: '支持快递',
  })

/** A product in the checkout, when it goes by courier. */
export const checkoutDeliveryText = (product: Delivery) =>
  freightWords(product, {
    2: '快递配送 · 运费到付',
    3: `快递配送 · 运费 ¥${freight(product)}`,
    4: '无需邮寄',
    other: '快递配送 · 包邮',
  })
