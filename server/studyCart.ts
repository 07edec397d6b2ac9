import { post, refuse } from './framework/routes'

post('/client/personalBookstore/cart/add', ({ db, user: { userId }, fields: { listingId, quantity } }) => {
  const listing = db.studyListings.find(({ id }) => id === listingId)
  if (listing?.listingStatus !== 1) refuse('商品已下架')
  if (listing.sellerUserId === userId) refuse('不能购买自己的商品')
  const row = db.studyCarts.find((one) => one.userId === userId && one.id === listingId)
  const wanted = (row?.quantity ?? 0) + (Number(quantity) || 1)
  if (wanted > listing.stock) refuse('商品库存不足')
  if (row) row.quantity = wanted
  // A row of the cart is known by its listing.
  else db.studyCarts.push({ id: listingId, userId, quantity: wanted, available: true })
})
