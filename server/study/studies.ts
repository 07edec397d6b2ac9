// What all answers about personal studies share: finding records, the owner's rights, and what buyers may see.
// The records, and who owns what, are in records/studies.ts.
import { deliveryTypes, freightTypes, isListingIn, type StudyListing } from '@/shell/cards/studyListing'
import { isHidden, isRestricted, isStudyIn, mayTrade } from '@/study/shared/studyCodes'
import type { Db } from '../framework/records'
import { refuse, type Call } from '../framework/routes'
import { kilometres, type Place } from '../records/places'
import type { PersonalBookstore } from '../records/studies'

export const studyOf = (db: Db, userId: string) =>
  db.personalBookstores.find(({ ownerUserId }) => ownerUserId === userId)

export const studyById = (db: Db, bookstoreId: string) =>
  db.personalBookstores.find(({ id }) => id === bookstoreId)

export const listingOf = (db: Db, listingId: string) => db.studyListings.find(({ id }) => id === listingId)

export const ownStudy = ({ db, user }: Call) => studyOf(db, user.userId) ?? refuse('请先开通个人书房')

/** The caller's study, when it may put goods on sale. */
export function publishingStudy(call: Call) {
  const study = ownStudy(call)
  if (isStudyIn(study, 'closed')) refuse('书房已关闭，请先恢复营业')
  if (isRestricted(study)) refuse('书房已被限制，暂时无法发布商品')
  if (isStudyIn(study, 'resting')) refuse('书房休息中，请先恢复营业')
  return study
}

/** The caller's own listing, by default that of the request's `listingId`. */
export function ownListing({ db, user, fields }: Call, listingId = fields.listingId) {
  const listing = listingOf(db, listingId) ?? refuse('商品不存在', '000006')
  return listing.sellerUserId === user.userId ? listing : refuse('无权操作该商品')
}

/** Buyers find it and can buy there. */
export const isTrading = (study: PersonalBookstore) =>
  isStudyIn(study, 'open') && !isHidden(study) && mayTrade(study)

export const isOnSale = (listing: StudyListing) => isListingIn(listing, 'selling') && listing.stock > 0

export const onSaleIn = (db: Db, { id }: PersonalBookstore) =>
  db.studyListings.filter((listing) => listing.bookstoreId === id && isOnSale(listing))

export const distanceTo = (study: PersonalBookstore, place?: Place) =>
  place && Math.round(kilometres(study, place) * 100) / 100

/** All that can be bought now, each with its study's name and, from a place, its distance. */
export const offers = (db: Db, place?: Place) =>
  db.studyListings.filter(isOnSale).flatMap((listing) => {
    const study = studyById(db, listing.bookstoreId)
    if (!study || !isTrading(study)) return []
    return { ...listing, bookstoreName: study.bookstoreName, distanceKm: distanceTo(study, place) }
  })

/** The study without the owner's phone and street address. */
export function publicView(db: Db, study: PersonalBookstore) {
  const { contactMobile: _mobile, addressDetail: _address, ...shown } = study
  return { ...shown, onSaleCount: onSaleIn(db, study).length }
}

/** By the way of delivery. */
const possibleFreights: Record<number, number[] | undefined> = {
  [deliveryTypes.courier]: [freightTypes.free, freightTypes.fixed],
  [deliveryTypes.pickup]: [freightTypes.notSent],
  [deliveryTypes.either]: [freightTypes.free, freightTypes.fixed],
}

/** The delivery of a listing or of a study's default; refuses codes that don't go together. */
export function checkedDelivery(sent: {
  deliveryType?: unknown
  freightType?: unknown
  fixedFreight?: unknown
}) {
  const deliveryType = Number(sent.deliveryType) as 1 | 2 | 3
  const freightType = Number(sent.freightType) as 1 | 3 | 4
  if (!possibleFreights[deliveryType]?.includes(freightType)) refuse('发货方式不正确')
  const isFixed = freightType === freightTypes.fixed
  if (isFixed && !(Number(sent.fixedFreight) > 0)) refuse('固定邮费需大于0')
  return { deliveryType, freightType, fixedFreight: isFixed ? Number(sent.fixedFreight) : null }
}
