// What an owner does with the listings: take off, relist, copy, delete.
import { isListingIn, listingStatus } from '@/shell/cards/studyListing'
import { newId } from '../framework/ids'
import { post, refuse, remove } from '../framework/routes'
import { timeText } from '../framework/time'
import { ownListing, publishingStudy } from './studies'

post('/client/personalBookstore/listing/status', (call) => {
  const listing = ownListing(call)
  const status = Number(call.fields.status)
  if (status === listingStatus.off) {
    if (!isListingIn(listing, 'selling')) refuse('商品不在转卖中')
    listing.listingStatus = listingStatus.off
    return
  }
  if (status !== listingStatus.selling) refuse('商品状态不正确')
  publishingStudy(call)
  if (isListingIn(listing, 'platformOff') && !listing.canRelist) refuse('请先完成申诉或联系平台处理')
  if (listing.stock < 1) refuse('库存不足，请先补充库存')
  listing.listingStatus = listingStatus.selling
  listing.platformOffReason = listing.platformOffTime = listing.canRelist = undefined
})

post('/client/personalBookstore/listing/copy', (call) => {
  const listing = ownListing(call)
  publishingStudy(call)
  if (!isListingIn(listing, 'sold')) refuse('只能复制已卖出的商品')
  if (!/^[1-9]\d*$/.test(call.fields.stock)) refuse('库存需为大于0的整数')
  const stock = Number(call.fields.stock)
  call.db.studyListings.unshift({
    ...listing,
    id: newId('XZ'),
    stock,
    listingStatus: listingStatus.selling,
    createTime: timeText(),
  })
})

post('/client/personalBookstore/listing/delete', (call) => {
  const listing = ownListing(call)
  if (!isListingIn(listing, 'off')) refuse('只能删除自己下架的商品')
  remove(call.db.studyListings, listing)
})
