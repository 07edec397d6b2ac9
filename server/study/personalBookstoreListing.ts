import type { StudyInventory } from '@/bookdetail/studyInventory'
import type { Db } from '../framework/records'
import { get, paged, refuse } from '../framework/routes'
import { kilometres, placeOf } from '../records/places'

/** What personal studies sell of the title. */
get('/client/personalBookstore/listing/bookInventory', ({ db, fields }): StudyInventory => {
  const place = placeOf(fields)
  const listings = db.studyListings
    .filter(
      ({ bookCategoryId, listingStatus, stock }) =>
        bookCategoryId === fields.categoryId && listingStatus === 1 && stock > 0,
    )
    .flatMap((listing) => {
      const study = db.personalBookstores.find(({ id }) => id === listing.bookstoreId)
      if (study?.businessStatus !== 1) return []
      const distanceKm = place && Math.round(kilometres(study, place) * 100) / 100
      return { ...listing, bookstoreName: study.bookstoreName, distanceKm }
    })
  const least = (figures: (number | undefined)[]) =>
    figures.every((figure) => figure !== undefined) && figures.length ? Math.min(...figures) : ''
  return {
    stockCount: listings.reduce((sum, { stock }) => sum + stock, 0),
    minPrice: least(listings.map(({ salePrice }) => salePrice)),
    nearestDistanceKm: least(listings.map(({ distanceKm }) => distanceKm)),
    listings,
  }
})

export const listingOf = (db: Db, listingId: string) => db.studyListings.find(({ id }) => id === listingId)

get(
  '/client/personalBookstore/listing/detail',
  ({ db, fields: { listingId } }) => listingOf(db, listingId) ?? refuse('商品不存在'),
)

const marketTypes: Record<string, number[]> = { books: [1, 2], toys: [3], other: [4] }

/** What all open studies have on sale in a group, the newest first. */
get('/client/personalBookstore/listing/market', ({ db, fields }) => {
  const open = db.personalBookstores.filter(({ businessStatus }) => businessStatus === 1).map(({ id }) => id)
  const listings = db.studyListings.filter(
    ({ bookstoreId, listingType, listingStatus, stock }) =>
      open.includes(bookstoreId) &&
      listingStatus === 1 &&
      stock > 0 &&
      marketTypes[fields.listingGroup]?.includes(listingType),
  )
  return paged(
    listings.sort((one, other) => other.createTime.localeCompare(one.createTime)),
    fields,
  )
})
