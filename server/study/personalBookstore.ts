import { get, paged, post, refuse } from '../framework/routes'
import { placeOf } from '../records/places'
import { checkedDelivery, distanceTo, onSaleIn, ownStudy, publicView, studyById, studyOf } from './studies'

get('/client/personalBookstore/my', ({ db, user }) => studyOf(db, user.userId))

/** A study with what it has on sale; a reader without a study has an empty one. */
get('/client/personalBookstore/publicDetail', ({ db, fields }) => {
  const study = fields.bookstoreId
    ? (studyById(db, fields.bookstoreId) ?? refuse('书房不存在'))
    : studyOf(db, fields.ownerUserId)
  if (!study) return { bookstore: null, listings: [] }
  const distanceKm = distanceTo(study, placeOf(fields))
  return { bookstore: publicView(db, study), listings: onSaleIn(db, study), distanceKm }
})

post('/client/personalBookstore/deliverySettings', (call) => {
  const { deliveryType, freightType, fixedFreight } = checkedDelivery(call.fields)
  return Object.assign(ownStudy(call), {
    defaultDeliveryType: deliveryType,
    defaultFreightType: freightType,
    defaultFixedFreight: fixedFreight ?? 0,
  })
})

get('/client/personalBookstore/listing/my', ({ db, user, fields }) =>
  paged(
    db.studyListings.filter(
      ({ id, sellerUserId, listingStatus, title, isbnCode }) =>
        sellerUserId === user.userId &&
        (!fields.status || listingStatus === Number(fields.status)) &&
        (title.includes(fields.keyword) || [id, isbnCode].includes(fields.keyword)),
    ),
    fields,
  ),
)
