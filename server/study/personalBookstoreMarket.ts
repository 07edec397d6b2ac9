import { deliveryTypes, listingTypes } from '@/shell/cards/studyListing'
import { get, paged } from '../framework/routes'
import { placeOf } from '../records/places'
import { distanceTo, isTrading, offers, onSaleIn, publicView } from './studies'

type Offer = ReturnType<typeof offers>[number]

const marketTypes: Record<string, number[]> = {
  books: [listingTypes.book, listingTypes.bookBundle],
  toys: [listingTypes.toys],
  other: [listingTypes.other],
}

/** The smallest figure comes first; among equals, the newest. */
const sortFigures: Record<string, (offer: Offer) => number> = {
  nearest: ({ distanceKm }) => distanceKm ?? 0,
  discount: ({ salePrice, originalPrice }) => salePrice / (originalPrice || salePrice),
  priceAsc: ({ salePrice }) => salePrice,
  priceDesc: ({ salePrice }) => -salePrice,
}

const mentions = (keyword: string, ...texts: string[]) =>
  texts.some((text) => text.toLowerCase().includes(keyword.toLowerCase()))

get('/client/personalBookstore/listing/market', ({ db, fields }) => {
  const { listingGroup, keyword, minPrice, maxPrice, deliveryType, sort } = fields
  const figure = sortFigures[sort] ?? (() => 0)
  const found = offers(db, placeOf(fields))
    .filter(
      (offer) =>
        marketTypes[listingGroup]?.includes(offer.listingType) &&
        mentions(keyword, offer.title, offer.bookstoreName) &&
        offer.salePrice >= Number(minPrice) &&
        (!maxPrice || offer.salePrice <= Number(maxPrice)) &&
        (!deliveryType || [deliveryTypes.either, Number(deliveryType)].includes(offer.deliveryType)),
    )
    .sort((one, other) => figure(one) - figure(other) || other.createTime.localeCompare(one.createTime))
  return paged(found, fields)
})

/** The open studies, the nearest first, each with three listings: those that match the keyword first. */
get('/client/personalBookstore/nearby', ({ db, fields }) => {
  const rows = db.personalBookstores.filter(isTrading).flatMap((study) => {
    const all = onSaleIn(db, study)
    const matching = all.filter(({ title }) => mentions(fields.keyword, title))
    if (!matching.length && !mentions(fields.keyword, study.bookstoreName)) return []
    const listings = [...new Set([...matching, ...all])].slice(0, 3)
    return { bookstore: publicView(db, study), listings, distanceKm: distanceTo(study, placeOf(fields)) }
  })
  return paged(
    rows.sort((one, other) => (one.distanceKm ?? 0) - (other.distanceKm ?? 0)),
    fields,
  )
})
