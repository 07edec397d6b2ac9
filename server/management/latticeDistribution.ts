// Shelving begins with a reservation: each copy is promised a lattice until the run is finished or cancelled.
import { inferShelfCode } from '@/foundation/format/latticeCode'
import { isOnShelf } from '@/foundation/records/bookItem'
import { isEnabled, isFull } from '@/management/common/shelfCodes'
import { isShareIn } from '@/sharing/shared/shareRules'
import { records, type Db } from '../framework/records'
import { get, post, refuse, type Call } from '../framework/routes'
import { copyOf, type BookItem } from '../records/copies'
import { pavilionOf } from '../records/pavilions'
import { titleOf } from '../records/titles'
import { shelve } from '../sharing/shareSteps'
import { keptShare } from './bookShareCheck'
import { keeperOf, needKeeper } from './keepers'
import { awaitsShelf, shelveReturned } from './returnedLoans'

declare module '../framework/records' {
  interface Db {
    /** By the id of each copy that holds a reserved lattice: the lattice that it had before. */
    reservedLattices: Map<string, string>
  }
}

records('reservedLattices', () => new Map())

type Beans = { latticeItemDistributionBeans?: { id?: string }[] }

/** The orders of `shareIds`, all of which must be labelled and at a pavilion of the caller. */
function labelledShares({ db, user, fields }: Call) {
  return fields.shareIds.split(',').map((shareId) => {
    const share = db.bookShares.find(({ id }) => id === shareId) ?? refuse('共享单不存在')
    keeperOf(db, user, share.warehouseId)
    return isShareIn(share, 'labelled') ? share : refuse('当前状态不可上架')
  })
}

/** Gives each copy the emptiest lattice with room on the pavilion's shelves in use. */
function reserve(db: Db, copies: BookItem[], warehouseCode: string) {
  const inUse = (code: string) => db.shelves.some((shelf) => shelf.shelfCode === code && isEnabled(shelf))
  const lattices = db.lattices
    .filter((one) => one.warehouseCode === warehouseCode && !isFull(one) && inUse(one.shelfCode))
    .map(({ latticeCode }) => ({
      latticeCode,
      books: db.copies.filter(({ latticeId }) => latticeId === latticeCode).length,
    }))
  if (!lattices.length) refuse('该书阁没有可用的书格')
  for (const copy of copies) {
    const emptiest = lattices.reduce((best, one) => (one.books < best.books ? one : best))
    emptiest.books++
    if (!db.reservedLattices.has(copy.id)) db.reservedLattices.set(copy.id, copy.latticeId)
    copy.latticeId = emptiest.latticeCode
  }
}

post('/client/applet/bookShare/onShelfCheck', (call) => void labelledShares(call))

post<Beans>('/client/applet/bookItem/startLatticeDistribution', (call) => {
  const { db, user, fields } = call
  const { warehouseCode } = keeperOf(db, user, fields.onShelfWarehouseCode)
  const copies = fields.shareIds
    ? labelledShares(call).flatMap(({ qualifieds }) => qualifieds)
    : namedCopies(call)
  if (!fields.shareIds && !copies.every((copy) => awaitsShelf(db, copy))) refuse('当前状态不可上架')
  reserve(db, copies, warehouseCode)
})

/** Also finds the copies of shares, which are not in the stock before they are shelved. */
function keptCopy({ db, user }: Call, copyId = '') {
  const copy =
    copyOf(db, copyId) ??
    db.bookShares.flatMap(({ qualifieds }) => qualifieds).find(({ id }) => id === copyId) ??
    refuse('图书不存在')
  keeperOf(db, user, copy.warehouseId)
  return copy
}

const namedCopies = (call: Call<Beans>) =>
  (call.body.latticeItemDistributionBeans ?? []).map(({ id }) => keptCopy(call, id))

const latticeOf = (db: Db, code: string) =>
  db.lattices.find(({ latticeCode }) => latticeCode === code) ?? refuse('书格不存在')

function needReserved(db: Db, copies: BookItem[]) {
  if (copies.some(({ id }) => !db.reservedLattices.has(id))) refuse('图书未分配书格，请返回后重新上架')
}

get('/client/applet/bookItem/queryBookByIdWithOutPage', (call) => {
  const { db, user, fields } = call
  keeperOf(db, user, fields.warehouseList)
  return fields.ids
    .split(',')
    .filter(Boolean)
    .map((id) => {
      const { latticeId, categoryId } = keptCopy(call, id)
      const { categoryName, author, frontImgId } = titleOf(db, categoryId)!
      const lastLoan = db.loanOrderItems.findLast(({ bookItemId }) => bookItemId === id)
      return {
        id,
        latticeId,
        categoryName,
        author,
        frontImgId,
        lastOrderLatticeCode: lastLoan?.bookLatticeId,
      }
    })
})

post('/client/applet/bookLattice/detail', ({ db, user, fields }) => {
  const lattice = latticeOf(db, fields.latticCode)
  keeperOf(db, user, lattice.warehouseCode)
  return lattice
})

get('/client/applet/bookItem/queryBookSameByItemId', (call) => {
  const { db, user, fields } = call
  const { warehouseCode } = keeperOf(db, user, fields.warehouseCode)
  const { seriesName } = titleOf(db, keptCopy(call, fields.bookItemId).categoryId)!
  return db.copies
    .filter((copy) => copy.id !== fields.bookItemId && copy.warehouseId === warehouseCode && isOnShelf(copy))
    .flatMap(({ id, categoryId, latticeId }) => {
      const { categoryName, seriesName: series } = titleOf(db, categoryId)!
      return series && series === seriesName
        ? { id, categoryName, latticeId, shelfId: inferShelfCode(latticeId) }
        : []
    })
})

post<{ changeLattices: { bookItemId: string; shelfId: string; latticeId: string }[] }>(
  '/client/applet/bookItem/changeLatticeByFrozen',
  (call) => {
    const { db, user, body } = call
    const moves = body.changeLattices.map(({ bookItemId, shelfId, latticeId }) => {
      const lattice = latticeOf(db, latticeId)
      keeperOf(db, user, lattice.warehouseCode)
      if (lattice.shelfCode !== shelfId) refuse('书格不存在')
      const copy = keptCopy(call, bookItemId)
      needReserved(db, [copy])
      return { copy, latticeId }
    })
    for (const { copy, latticeId } of moves) copy.latticeId = latticeId
  },
)

/** A copy belongs to the pavilion of its lattice from now on; that may be another of the keeper's. */
post<Beans>('/client/applet/bookItem/finishLatticeDistribution', (call) => {
  const { db, fields } = call
  const shares = fields.shareIds ? labelledShares(call) : []
  const copies = [...shares.flatMap(({ qualifieds }) => qualifieds), ...namedCopies(call)]
  needReserved(db, copies)
  for (const copy of copies) {
    const { warehouseCode, openCityId } = pavilionOf(db, latticeOf(db, copy.latticeId).warehouseCode)!
    Object.assign(copy, { warehouseId: warehouseCode, openCityId })
    db.reservedLattices.delete(copy.id)
  }
  for (const share of shares) shelve(db, share)
  if (!shares.length) shelveReturned(db, copies)
})

/** Only copies that still hold a reservation lose their lattice, so after a finish it changes nothing. */
post<Beans>('/client/applet/bookItem/cancelLatticeDistribution', (call) => {
  const { db, user, fields } = call
  needKeeper(user)
  const copies = fields.shareIds
    ? fields.shareIds.split(',').flatMap((id) => keptShare(call, id).qualifieds)
    : namedCopies(call)
  for (const copy of copies) {
    copy.latticeId = db.reservedLattices.get(copy.id) ?? copy.latticeId
    db.reservedLattices.delete(copy.id)
  }
})
