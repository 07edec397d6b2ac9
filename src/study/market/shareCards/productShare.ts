import type { Amount } from '@/foundation/money'
import { addressOf, type ShareContent } from '@/runtime/pages'
import { listingShareTitle } from '../../common/listingRules'

export interface PublishedProduct {
  id: string
  name: string
  price: Amount
  cover: string
}

export const productShare = ({
  id = '',
  name,
  price,
  cover,
}: Partial<PublishedProduct> = {}): ShareContent => ({
  title: listingShareTitle(name, price),
  imageUrl: cover,
  path: addressOf('pagesstudy/pages/productDetail', { from: 'share', id }),
})
