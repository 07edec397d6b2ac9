/*
 * Answers the requests about a title and its copies: who holds one, where they stand, who shared
 * them, which studies sell them, and which recording and group buys go with them. The pavilion
 * queries share `shelved`, which narrows the copies to one title in one pavilion and puts low
 * statuses first, so a later `find` meets the lowest status that fits. Request fields are compared
 * as text, which is why numbers from the records go through `String` first. Adding to a book list,
 * at the end, is the one route that pushes a row here.
 */
import type { FinenessGroup, PavilionStockRow } from '@/foundation/records/bookItem'
import type { StudyInventory } from '@/bookdetail/studyInventory'
import type { TitleRecording } from '@/bookdetail/useRelated'
import type { Sharer } from '@/bookdetail/usePosts'
import type { Db } from './framework/records'
import { newId } from './framework/ids'
import { get, paged, post, refuse } from './framework/routes'
import { byDistance, findPavilions } from './pavilions'
import { copyOf, isLendable, stockOf, type BookItem } from './records/copies'
import { holdsCopies, type LoanOrderItem } from './records/loans'
import { pavilionOf } from './records/pavilions'
import { kilometres, placeOf } from './records/places'

get('/client/bookShare/bookItemDetail', ({ db, fields: { itemId } }) => copyOf(db, itemId))

const cancelled = 9

/** The reader's own order that holds a copy: a loan (2), or a purchase (4). */
get('/client/order/queryOrderItemByItemId', ({ db, visitor, fields: { bookItemId } }) => {
  // Items of both kinds of order point to it by `loanOrderId`, so one test serves loans and
  // purchases. Without a visitor the user id is undefined and no order matches.
  const holdsIt = (order: { id: string; userId: string }, items: LoanOrderItem[]) =>
    order.userId === visitor?.userId &&
    items.some((item) => item.loanOrderId === order.id && item.bookItemId === bookItemId)
  // Loans are searched first, so a copy found in both kinds of order is answered with orderType 2.
  const loan = db.orderLoans.find((order) => holdsCopies(order) && holdsIt(order, db.loanOrderItems))
  if (loan) return { id: loan.id, orderType: 2 }
  const purchase = db.orderSeconds.find(
    (order) => order.status !== cancelled && holdsIt(order, db.orderSecondItems),
  )
  return purchase && { id: purchase.id, orderType: 4 }
})

const isForSale = (copy: BookItem) => copy.status === 1 && copy.secondHandBookType === 1

/** The copies of a title on the shelves of a pavilion, those that can be had first. */
const shelved = (db: Db, categoryId: string, warehouseCode: string) =>
  db.copies
    .filter(
      (copy) => copy.categoryId === categoryId && copy.warehouseId === warehouseCode && copy.status !== 3,
    )
    .sort((one, other) => one.status - other.status)

get('/client/warehouseItem/query', ({ db, fields }) => {
  // Splitting an empty text gives one empty string; dropping it leaves no kinds, and then the kind
  // is not tested at all. "1,2" keeps copies of kinds 1 and 2.
  const kinds = fields.shareBookFreeTypeList.split(',').filter(Boolean)
  const equal = ['status', 'secondHandBookType'] as const
  const copies = shelved(db, fields.categoryId, fields.warehouseId).filter(
    (copy) =>
      (!kinds.length || kinds.includes(String(copy.shareBookFreeType))) &&
      String(copy.secondHandFineness) !== fields.secondHandFinenessNotEquals &&
      equal.every((name) => !fields[name] || String(copy[name]) === fields[name]),
  )
  // The price belongs to the title, so it is laid over a new object for each copy and the records
  // stay unchanged.
  const secondPrice = db.titles.find(({ id }) => id === fields.categoryId)?.secondPrice
  return paged(
    copies.map((copy) => ({ ...copy, secondPrice })),
    fields,
  )
})

/** The titles of a series, or with an ISBN. */
get('/client/bookCategoryQuery/queryByBookCategoryVO', ({ db, fields: { seriesName, isbnCode } }) => {
  // Hyphens are dropped from the request only, so 978-7-02 is looked up as 978702. An ISBN takes
  // precedence over a series name, and with neither the list is empty.
  const digits = isbnCode.replaceAll('-', '')
  return db.titles.filter((title) =>
    digits ? title.isbnCode === digits : seriesName && title.seriesName === seriesName,
  )
})

/** What a reader finds who looks for the title in a pavilion. */
get('/client/bookItem/assignBookFindWarehouse', ({ db, fields }) => {
  const copies = shelved(db, fields.categoryId, fields.warehouseCode)
  // A copy to lend wins over one for sale; failing both, the lowest status on the shelf is shown.
  // An empty shelf gives undefined.
  return copies.find(isLendable) ?? copies.find(isForSale) ?? copies[0]
})

get('/client/bookItem/queryItemByFineness', ({ db, fields }): FinenessGroup[] => {
  const copies = shelved(db, fields.categoryId, fields.warehouseCode).filter(isForSale)
  // The groups keep this order, and a fineness without copies is left out instead of being sent as
  // an empty group.
  return ([1, 2, 3, 4] as const)
    .map((secondHandFineness) => ({
      secondHandFineness,
      secondHandItems: copies.filter((copy) => copy.secondHandFineness === secondHandFineness),
    }))
    .filter(({ secondHandItems }) => secondHandItems.length)
})

/** The pavilions that lend (1) or sell (2) the title, nearest first; those of organisations only when asked for. */
get('/client/bookItem/queryItemByWarehouse', ({ db, fields }): PavilionStockRow[] => {
  const { categoryId, warehouseCode, secondType, secondHandFineness } = fields
  const asked = pavilionOf(db, warehouseCode)
  // A pavilion asked for by its code is taken whatever its `warehouseType`; the limit below 4
  // applies only to the general search.
  const pavilions = asked
    ? byDistance([asked], fields)
    : findPavilions(db, fields).filter(({ warehouseType }) => warehouseType < 4)
  // The text of `secondType` serves as the key; any value other than 1 or 2 falls back to copies
  // with status 1.
  const canBeHad = { 1: isLendable, 2: isForSale }[secondType] ?? (({ status }) => status === 1)
  return pavilions.flatMap((pavilion) => {
    const copies = shelved(db, categoryId, pavilion.warehouseCode).filter(
      (copy) => !secondHandFineness || String(copy.secondHandFineness) === secondHandFineness,
    )
    const found = copies.filter(canBeHad)
    // An empty array makes `flatMap` drop the pavilion, while a returned object becomes one row.
    if (!found.length) return []
    // Counted from `copies`, not `found`, so a search for copies on sale still tells how many can
    // be borrowed. With 5 lendable copies, 2 of them of free type 2, the row says 2 free and 3 not
    // free.
    const lendable = copies.filter(isLendable)
    const free = lendable.filter(({ shareBookFreeType }) => shareBookFreeType === 2).length
    const { warehouse, workTime, distance, findBookRegisterType } = pavilion
    return {
      warehouse,
      warehouseCode: pavilion.warehouseCode,
      distance,
      workTime,
      findBookRegisterType,
      ...stockOf(copies),
      freeBookCount: free,
      notFreeBookCount: lendable.length - free,
      bookItemCategoryList: found,
    }
  })
})

/** Who has shared copies of the title. */
get('/client/bookItem/queryItemShareUser', ({ db, fields }) => {
  const copies = db.copies.filter(({ categoryId }) => categoryId === fields.categoryId)
  // The set keeps one entry for a reader who shared several copies, in order of first appearance.
  const readers = [...new Set(copies.map(({ shareUserId }) => shareUserId))]
  const sharers = readers.map((userId): Sharer => {
    // Each `shareUserId` must belong to a user on record, or taking the name apart throws.
    const { userName, userImage } = db.users.find((user) => user.userId === userId)!
    // Counts what the reader has shared of all titles, not just this one.
    const shareNo = db.copies.filter(({ shareUserId }) => shareUserId === userId).length
    return { userId, userImage, nickname: userName, shareNo }
  })
  return paged(sharers, fields)
})

/** The recording of a title. */
get('/client/bookCategoryRecording/detail', ({ db, fields: { id } }): TitleRecording | undefined =>
  db.recordings.find((recording) => recording.categoryId === id || recording.id === id),
)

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
      // Rounded to two decimals: 1.23456 becomes 123.456, then 123, then 1.23. Without a place the
      // distance stays undefined.
      const distanceKm = place && Math.round(kilometres(study, place) * 100) / 100
      return { ...listing, bookstoreName: study.bookstoreName, distanceKm }
    })
  // One undefined figure makes the whole result an empty string. The length is tested too because
  // `every` holds for an empty list, where `Math.min` would give Infinity.
  const least = (figures: (number | undefined)[]) =>
    figures.every((figure) => figure !== undefined) && figures.length ? Math.min(...figures) : ''
  return {
    stockCount: listings.reduce((sum, { stock }) => sum + stock, 0),
    minPrice: least(listings.map(({ salePrice }) => salePrice)),
    nearestDistanceKm: least(listings.map(({ distanceKm }) => distanceKm)),
    listings,
  }
})

/** Running group buys with the title among their books. */
get('/client/groupActivity/queryGroupActivityByCategory', ({ db, fields }) => {
  // The first test keeps titles without a `newBookId` from matching a request that has none
  // either.
  const title = db.titles.find(({ newBookId }) => newBookId && newBookId === fields.newBookId)
  const offers = db.groupActivities.filter(
    ({ categoryNames }) => title && categoryNames.includes(`《${title.categoryName}》`),
  )
  return paged(offers, fields)
})

post('/client/bookListItem/add', ({ db, user, fields: { bookListId, categoryId } }) => {
  const list = db.bookLists.find(({ id }) => id === bookListId)
  // A list that does not exist and a list of another reader get the same refusal.
  if (list?.userId !== user.userId) refuse('书单不存在')
  const isIn = db.bookListItems.some(
    (item) => item.bookListId === bookListId && item.categoryId === categoryId,
  )
  if (isIn) refuse('该图书已在书单中')
  const entry = { bookSecondItemId: newId('LI'), bookListId, categoryId }
  db.bookListItems.push({ ...entry, readStatus: 1, readFinishTime: '' })
})
