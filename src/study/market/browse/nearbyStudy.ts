import { imageAddress } from '@/foundation/format/images'
import { onefixed, type Amount } from '@/foundation/money'
import { rowsIn } from '@/foundation/request/rowsOf'
import { mapMarketListing } from '@/shell/cards/studyListing'
import type { PersonalBookstore, PublicStudy } from '../../shared/personalBookstore'

/** The study's fields stand under `bookstore` or in the row itself. */
export type NearbyRow = PublicStudy & PersonalBookstore

function distanceText(distanceKm: Amount) {
  const distance = distanceKm === '' ? NaN : Number(distanceKm ?? NaN)
  return Number.isFinite(distance) ? `${onefixed(distance)}km` : '未知'
}

export function studyCardOf(row: NearbyRow, owned = false) {
  const study = row.bookstore ?? row
  const products = rowsIn(row.listings).map(mapMarketListing)
  const isRated = Number(study.ratingCount) > 0 && Number(study.ratingScore) > 0
  return {
    id: String(study.id ?? ''),
    ownerUserId: String(study.ownerUserId ?? ''),
    name: study.bookstoreName || '个人书房',
    avatar: imageAddress(study.avatarImageId),
    /** Empty without a rating. */
    score: isRated ? onefixed(study.ratingScore) : '',
    distance: distanceText(row.distanceKm),
    count: Number(study.onSaleCount ?? products.length) || 0,
    products,
    owned,
  }
}

export type StudyCard = ReturnType<typeof studyCardOf>
