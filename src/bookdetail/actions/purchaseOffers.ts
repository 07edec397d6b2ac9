import { distanceText } from '@/foundation/records/bookWarehouse'
import { fixed, mul, type Amount } from '@/foundation/money'
import { isSet } from '@/foundation/records/sparse'
import type { FinenessDiscount } from '@/foundation/store'
import type { PavilionStockRow } from '@/foundation/records/bookItem'
import { freeOfGrade, gradeName, gradesOffered, type Fineness } from '@/foundation/records/fineness'
import type { StudyPurchaseRow } from '../studyInventory'

/** A condition in which a pavilion has copies to sell. */
interface GradeOption {
  status: Fineness
  name: string
  stock: number
  price: string
}

export function purchaseOptions(
  row: PavilionStockRow,
  secondPrice: Amount,
  discounts: readonly FinenessDiscount[],
): GradeOption[] {
  return gradesOffered.flatMap((status) => {
    const stock = freeOfGrade(row, status)
    if (stock <= 0) return []
    const factor = Number(discounts[status - 1]?.disCount) || 1
    // A missing price must not read as ¥0.00.
    const price = isSet(secondPrice) ? fixed(mul(secondPrice, factor)) : ''
    return { status, name: gradeName(status), stock, price }
  })
}

/** An unknown distance comes last, as it does among the offers of studies. */
const farthest = 999999

/** What one pavilion sells of a title. */
export interface WarehouseOffer {
  sourceType: 'warehouse'
  pavilion: PavilionStockRow
  warehouse: string
  options: GradeOption[]
  /** Of the cheapest copy; `priceFrom` tells that others cost more. */
  price: string
  priceFrom: boolean
  /** Where there is only one. */
  conditionName: string
  distanceValue: number
  distanceText: string
}

export type PurchaseOffer = WarehouseOffer | StudyPurchaseRow

/** Nothing for a pavilion that has no copy to sell. */
export function warehouseOffer(
  pavilion: PavilionStockRow,
  options: GradeOption[],
): WarehouseOffer | undefined {
  const [first, ...others] = options
  if (!first) return undefined
  const cheapest = others.reduce(
    (best, next) => (Number(next.price) < Number(best.price) ? next : best),
    first,
  )
  const distance = parseFloat(String(pavilion.distance))
  return {
    sourceType: 'warehouse',
    pavilion,
    warehouse: pavilion.warehouse,
    options,
    price: cheapest.price,
    priceFrom: options.some(({ price }) => price !== cheapest.price),
    conditionName: others.length ? '' : first.name,
    distanceValue: Number.isFinite(distance) ? distance : farthest,
    distanceText: distanceText(pavilion.distance ?? ''),
  }
}

export const offerKey = (offer: PurchaseOffer) =>
  offer.sourceType === 'study' ? `study:${offer.listingId}` : `warehouse:${offer.pavilion.warehouseCode}`

export type PurchaseSort = 'distance' | 'price'

/** Offers that are equal keep their order, whichever way they are sorted. */
export function sortOffers(offers: PurchaseOffer[], by: PurchaseSort, descending: boolean): PurchaseOffer[] {
  const figure = (offer: PurchaseOffer) => (by === 'price' ? Number(offer.price) : offer.distanceValue)
  const sign = descending ? -1 : 1
  return [...offers].sort((one, other) => sign * (figure(one) - figure(other)))
}

/** Copies that can be bought now, over all offers. */
export const offeredCopies = (offers: PurchaseOffer[]) =>
  offers
    .flatMap((offer): { stock: number }[] => (offer.sourceType === 'study' ? [offer] : offer.options))
    .reduce((sum, { stock }) => sum + stock, 0)
