import type { Db } from '../framework/records'
import { get, paged, refuse } from '../framework/routes'

const studyOf = (db: Db, userId: string) =>
  db.personalBookstores.find(({ ownerUserId }) => ownerUserId === userId)

get('/client/personalBookstore/my', ({ db, user }) => studyOf(db, user.userId))

/** A study with what it has on sale; a reader without a study has an empty one. */
get('/client/personalBookstore/publicDetail', ({ db, fields: { bookstoreId, ownerUserId } }) => {
  const study = bookstoreId
    ? (db.personalBookstores.find(({ id }) => id === bookstoreId) ?? refuse('书房不存在'))
    : studyOf(db, ownerUserId)
  if (!study) return { bookstore: null, listings: [] }
  const { contactMobile: _mobile, addressDetail: _address, ...bookstore } = study
  const listings = db.studyListings.filter(
    (listing) => listing.bookstoreId === study.id && listing.listingStatus === 1 && listing.stock > 0,
  )
  return { bookstore, listings }
})

get('/client/personalBookstore/listing/my', ({ db, user, fields }) =>
  paged(
    db.studyListings.filter(
      ({ sellerUserId, listingStatus, title }) =>
        sellerUserId === user.userId &&
        (!fields.status || listingStatus === Number(fields.status)) &&
        title.includes(fields.keyword),
    ),
    fields,
  ),
)
