import { placed } from '@/foundation/records/bookItem'
import type { BookWarehouse } from '@/foundation/records/bookWarehouse'
import { fixed, mul } from '@/foundation/money'
import type { City } from '@/foundation/place/region'
import type { SettlementRow } from '@/foundation/records/settlementHandOver'

/** What the server knows of the copies that the phone keeps, by pavilion. */
export interface ResolvedGroup {
  bookWarehouse?: BookWarehouse | null
  bookItemCategories?: ResolvedCopy[] | null
}

/** A copy with its title's fields. */
type ResolvedCopy = Omit<SettlementRow, 'id'> & {
  id: string
  /** 1 can be borrowed now */
  status: number | string
}

/** What the checkout and the gate of members-only pavilions need to know of a copy's pavilion. */
type Home = Pick<BookWarehouse, 'warehouse' | 'warehouseCode' | 'warehouseType' | 'ownerId' | 'openCityId'>

/** A copy in the phone's basket. */
export type KeptCopy = ResolvedCopy & Home & { finalPrice: number }

export interface KeptGroup {
  bookWarehouse: BookWarehouse
  copies: KeptCopy[]
}

/** The rent of a day after the discount. */
export const dayPrice = ({ rent, discount, defaultDiscount }: Partial<ResolvedCopy>) =>
  Number(fixed(mul(rent, Number(discount) ? discount : defaultDiscount)))

/** Undefined for a group without its pavilion, from which nothing could be ordered. */
export function keptGroup({ bookWarehouse, bookItemCategories }: ResolvedGroup): KeptGroup | undefined {
  if (!bookWarehouse?.warehouseCode) return
  const { warehouse, warehouseCode, warehouseType, ownerId, openCityId } = bookWarehouse
  const home = { warehouse, warehouseCode, warehouseType, ownerId, openCityId }
  const copies = (bookItemCategories ?? []).map((copy) => ({
    ...placed(copy),
    ...home,
    bookItemId: copy.id,
    finalPrice: dayPrice(copy),
  }))
  return { bookWarehouse, copies }
}

export const isFree = ({ status }: Pick<KeptCopy, 'status'>) => Number(status) === 1

export const isInRegion = ({ openCityId }: Pick<KeptCopy, 'openCityId'>, region?: City['id']) =>
  String(openCityId) === String(region)
