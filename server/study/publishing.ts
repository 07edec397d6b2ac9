// How listings come into being and are edited, and the titles that sellers add to the catalogue.
import { listingStatus, listingTypes, type StudyListing } from '@/shell/cards/studyListing'
import { newId } from '../framework/ids'
import { get, post, refuse } from '../framework/routes'
import { timeText } from '../framework/time'
import { enteredByHand, titleOf } from '../records/titles'
import { checkedDelivery, ownListing, publishingStudy } from './studies'

type Sent = Partial<StudyListing>

/** What a seller writes, with the values of a listing that leaves them out. */
const written = {
  listingType: listingTypes.book,
  bookCategoryId: null,
  isbnCode: '',
  title: '',
  author: '',
  publisher: '',
  editionInfo: '',
  bookQuantity: 0,
  toyQuantity: 0,
  otherQuantity: 0,
  conditionLevel: 2,
  conditionRemark: '',
  description: '',
  packageContent: null,
  originalPrice: null,
  salePrice: 0,
  stock: 1,
  productWeight: null,
  supportBookCoupon: 0,
  productImages: '[]',
} satisfies Sent

/** The sent fields laid over the stored ones; refuses what can't be sold. */
function merged(sent: Sent, stored: Sent = written) {
  const all = { ...stored, ...sent }
  const fields = Object.fromEntries(Object.keys(written).map((name) => [name, all[name as keyof Sent]]))
  const listing = fields as Pick<StudyListing, keyof typeof written>
  if (!Object.values(listingTypes).includes(listing.listingType)) refuse('商品类型不正确')
  if (![1, 2, 3, 4].includes(listing.conditionLevel)) refuse('新旧程度不正确')
  if (!listing.title) refuse('请填写商品标题')
  if (!(listing.salePrice > 0)) refuse('售价需大于0')
  if (!(listing.stock > 0)) refuse('库存需大于0')
  if (!/^\[".+"\]$/.test(listing.productImages)) refuse('请上传商品实拍')
  if (listing.listingType !== listingTypes.book && !(Number(listing.productWeight) > 0))
    refuse('请填写商品重量')
  return { ...listing, ...checkedDelivery(all) }
}

/** All listings are created, or none. */
post<{ listings?: Sent[] }>('/client/personalBookstore/listing/publish', (call) => {
  const study = publishingStudy(call)
  const created = (call.body.listings ?? []).map((sent): StudyListing => ({
    ...merged(sent),
    id: newId('XZ'),
    bookstoreId: study.id,
    sellerUserId: study.ownerUserId,
    listingStatus: listingStatus.selling,
    createTime: timeText(),
  }))
  if (!created.length) refuse('请先添加商品')
  call.db.studyListings.unshift(...created)
  return created
})

post<Sent>('/client/personalBookstore/listing/update', (call) => {
  const listing = ownListing(call, call.fields.id)
  return Object.assign(listing, merged(call.body, listing))
})

post('/client/bookCategoryQuery/add', ({ db, user: _seller, fields }) => {
  const { isbnCode, categoryName, author, publisher } = fields
  const fixedPrice = Number(fields.fixedPrice)
  if (!isbnCode || !categoryName || !(fixedPrice > 0)) refuse('图书信息不完整')
  const title = {
    ...enteredByHand(newId('BJ')),
    isbnCode,
    categoryName,
    author,
    publisher,
    fixedPrice,
    outOfPrint: 0 as const,
    defaultDiscount: Number(fields.defaultDiscount),
    secondPrice: Math.round(fixedPrice * 5) / 10,
  }
  db.titles.push(title)
  return title
})

get('/client/personalBookstore/listing/myDetail', (call) => {
  const listing = ownListing(call)
  const title = titleOf(call.db, listing.bookCategoryId ?? '')
  return { ...listing, smallImgId: title?.smallImgId, frontImgId: title?.frontImgId }
})
