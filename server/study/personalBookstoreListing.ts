import type { StudyInventory } from '@/bookdetail/studyInventory'
import { isListingIn } from '@/shell/cards/studyListing'
import { get, refuse } from '../framework/routes'
import { placeOf } from '../records/places'
import { listingOf, offers } from './studies'

/** What personal studies sell of the title. */
get('/client/personalBookstore/listing/bookInventory', ({ db, fields }): StudyInventory => {
  const listings = offers(db, placeOf(fields)).filter(
    ({ bookCategoryId }) => bookCategoryId === fields.categoryId,
  )
  const least = (figures: (number | undefined)[]) =>
    figures.every((figure) => figure !== undefined) && figures.length ? Math.min(...figures) : ''
  return {
    stockCount: listings.reduce((sum, { stock }) => sum + stock, 0),
    minPrice: least(listings.map(({ salePrice }) => salePrice)),
    nearestDistanceKm: least(listings.map(({ distanceKm }) => distanceKm)),
    listings,
  }
})

/** With `status` false also a listing that isn't on sale. */
get('/client/personalBookstore/listing/detail', ({ db, fields: { listingId, status } }) => {
  const listing = listingOf(db, listingId) ?? refuse('商品不存在', '000006')
  return isListingIn(listing, 'selling') || status === 'false' ? listing : refuse('商品已下架', '201002')
})
