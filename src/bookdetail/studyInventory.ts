import { fixed, type Amount } from '@/foundation/money'
import type { Position } from '@/foundation/place/region'
import { getData, success } from '@/foundation/request'
import { conditionName, personalStudyDelivery, type StudyListing } from '@/shell/cards/studyListing'

/** What personal studies offer of one title. */
export interface StudyInventory {
  stockCount: number
  /** Yuan; empty when none is for sale. */
  minPrice: Amount
  /** Empty when it can't be told. */
  nearestDistanceKm: Amount
  listings: StudyOffer[]
}

type StudyOffer = Partial<StudyListing> & { bookstoreName?: string | null }

export const emptyStudyInventory = (): StudyInventory => ({
  stockCount: 0,
  minPrice: '',
  nearestDistanceKm: '',
  listings: [],
})

/** Asks for the title's offers near a position. A failure counts as no offers and shows no toast. */
export async function loadStudyInventory(
  categoryId: string,
  { longitude, latitude }: Partial<Position> = {},
): Promise<StudyInventory> {
  const near = longitude && latitude ? { longitude, latitude } : {}
  const path = '/client/personalBookstore/listing/bookInventory'
  const reply = await getData<Partial<StudyInventory>>(path, { categoryId, ...near }, 'wutip')
  const { stockCount, minPrice, nearestDistanceKm, listings } = (success(reply) && reply.data) || {}
  return {
    stockCount: Number(stockCount) || 0,
    minPrice: minPrice ?? '',
    nearestDistanceKm: nearestDistanceKm ?? '',
    listings: listings ?? [],
  }
}

/** An offer of a personal study as the list of all offers shows it. */
export interface StudyPurchaseRow {
  sourceType: 'study'
  listingId: string
  warehouseCode: string
  warehouse: string
  conditionName: string
  deliveryText: string
  price: string
  stock: number
  /** For sorting; an unknown distance comes last. */
  distanceValue: number
  distanceText: string
}

const farthest = 999999

export const studyPurchaseRows = ({ listings }: StudyInventory): StudyPurchaseRow[] =>
  listings
    .filter(({ stock }) => Number(stock) > 0)
    .map((listing) => {
      const distance = parseFloat(String(listing.distanceKm))
      const isKnown = Number.isFinite(distance)
      return {
        sourceType: 'study',
        listingId: listing.id ?? '',
        warehouseCode: listing.id ?? '',
        warehouse: listing.bookstoreName || '个人书房',
        conditionName: conditionName(listing.conditionLevel) || '商品情况未填写',
        deliveryText: listing.deliveryType ? personalStudyDelivery(listing) : '',
        price: fixed(listing.salePrice || 0),
        stock: Number(listing.stock),
        distanceValue: isKnown ? distance : farthest,
        distanceText: isKnown ? `${fixed(distance)}km` : '--km',
      }
    })
