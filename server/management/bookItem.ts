// A pavilion's copies as its keeper lists, moves, grades and takes them off.
import { isOnShelf, isSealedNew } from '@/foundation/records/bookItem'
import { belongsToOrganisation } from '@/foundation/records/bookWarehouse'
import { sealedNew, type Fineness } from '@/foundation/records/fineness'
import { finenessTypes } from '@/management/intake/verify/grades'
import { keeperCopyStatus } from '@/management/shelves/keeperCopyStatus'
import { isAmong } from '../framework/filters'
import { records, type Db } from '../framework/records'
import { get, paged, post, refuse, type Call } from '../framework/routes'
import { copyOf, copyStatus, type BookItem } from '../records/copies'
import { holdsCopies } from '../records/loans'
import { pavilionOf } from '../records/pavilions'
import { matchesTitle, titleOf } from '../records/titles'
import { usedPrice } from '../records/usedOrders'
import { endSharing } from '../sharing/shareSteps'
import { keptLattice } from './bookShelf'
import { runningRun } from './inventoryReport'
import { isKeeperOf, keeperOf, needKeeper } from './keepers'

declare module '../framework/records' {
  interface Db {
    /** The ids of the copies that their sharers have given to the pavilion. */
    givenCopies: Set<string>
  }
}

records(
  'givenCopies',
  (db) =>
    new Set(db.copies.flatMap(({ id, shareUserId }, at) => (at % 3 || shareUserId === 'U1001' ? [] : id))),
)

/** A pavilion owns what was given to it and what its owner or keepers have entered. */
function isPavilions(db: Db, { id, shareUserId, warehouseId }: BookItem) {
  if (db.givenCopies.has(id) || shareUserId === pavilionOf(db, warehouseId)?.ownerId) return true
  return db.users.some((user) => user.userId === shareUserId && isKeeperOf(user, warehouseId))
}

function ownerFields(db: Db, copy: BookItem) {
  if (!isPavilions(db, copy)) return { ownerId: copy.shareUserId, ownerOrganizeId: '' }
  const pavilion = pavilionOf(db, copy.warehouseId)!
  return belongsToOrganisation(pavilion)
    ? { ownerId: '', ownerOrganizeId: pavilion.ownerId }
    : { ownerId: pavilion.ownerId, ownerOrganizeId: '' }
}

function keeperStates(db: Db) {
  const running = new Set(db.orderLoans.filter(holdsCopies).map(({ id }) => id))
  const lent = new Set(
    db.loanOrderItems.flatMap((item) => (running.has(item.loanOrderId) ? item.bookItemId : [])),
  )
  return (copy: BookItem) => {
    if (isOnShelf(copy)) return keeperCopyStatus.onShelf
    if (copy.status === copyStatus.held)
      return lent.has(copy.id) ? keeperCopyStatus.lent : keeperCopyStatus.held
    return copy.latticeId ? keeperCopyStatus.sold : keeperCopyStatus.toFetch
  }
}

function keeperRow(db: Db, copy: BookItem, status: number) {
  const { id, categoryId, latticeId, secondHandFineness, secondHandBookType, shareBookFreeType } = copy
  const { categoryName, author, smallImgId, frontImgId, rent, discount, defaultDiscount, secondPrice } =
    titleOf(db, categoryId)!
  const isNew = isSealedNew(copy)
  return {
    id,
    categoryId,
    status,
    secondHandFineness,
    secondHandBookType,
    shareBookFreeType,
    categoryName,
    author,
    smallImgId,
    frontImgId,
    rent,
    discount,
    defaultDiscount,
    secondPrice,
    ...ownerFields(db, copy),
    shareId: copy.shareId ?? '',
    latticeId: latticeId || '暂未分配',
    shelfId: db.lattices.find(({ latticeCode }) => latticeCode === latticeId)?.shelfCode ?? '',
    secondHandFinenessType: Number(isNew ? finenessTypes.sealed : finenessTypes.used),
    appearance: isNew ? '1' : String(secondHandFineness),
    pageQuality: db.gradings[id]?.pageQuality ?? '1',
  }
}

const between = (low: string, high: string, value: () => number) =>
  (!low || value() >= Number(low)) && (!high || value() <= Number(high))

get('/client/applet/bookItem/query', (call) => {
  const { db, user, fields } = call
  const { warehouseCode } = fields.warehouseCode
    ? keeperOf(db, user, fields.warehouseCode)
    : keptLattice(call, fields.latticeEqualsId)
  const stateOf = keeperStates(db)
  const copies = db.copies.filter((copy) => {
    if (copy.warehouseId !== warehouseCode) return false
    const title = titleOf(db, copy.categoryId)!
    return (
      isAmong(fields.id, copy.id) &&
      isAmong(fields.statusArr || fields.status, stateOf(copy)) &&
      isAmong(fields.latticeEqualsId, copy.latticeId) &&
      isAmong(fields.secondHandFineness, copy.secondHandFineness) &&
      isAmong(fields.isbnCode.replaceAll('-', ''), title.isbnCode) &&
      ([1, 2, 3] as const).every((level) =>
        isAmong(fields[`classification${level}`]!, title[`classification${level}`]),
      ) &&
      matchesTitle(title, fields.categoryNameWithAuthor) &&
      between(fields.rentMinPrice, fields.rentMaxPrice, () => title.rent) &&
      between(fields.secondHandTransactionMinPrice, fields.secondHandTransactionMaxPrice, () =>
        usedPrice(db, copy),
      )
    )
  })
  const rows = (some: BookItem[]) => some.map((copy) => keeperRow(db, copy, stateOf(copy)))
  const page = paged(copies, fields)
  return Array.isArray(page) ? rows(page) : { ...page, list: rows(page.list) }
})

get('/client/applet/bookClassification/query', ({ db, user }) => {
  needKeeper(user)
  return db.classifications.map((row) => ({ ...row, level: row.id.length / 2 }))
})

function keptCopy({ db, user }: Call, id: string) {
  const copy = copyOf(db, id) ?? refuse('图书不存在')
  keeperOf(db, user, copy.warehouseId)
  return copy
}

interface LatticeChange {
  bookItemId: string
  latticeId: string
  shelfId: string
  /** The stock-taking run during which the copy was moved. */
  reportId?: string
}

/** All copies move or none; the target may lie in another pavilion of the keeper. */
post<{ changeLattices?: LatticeChange[] }>('/client/applet/bookItem/changeLattice', (call) => {
  const { db, body } = call
  if (!body.changeLattices?.length) refuse('请选择图书')
  const moves = body.changeLattices.map((change) => {
    const [copy, lattice] = [keptCopy(call, change.bookItemId), keptLattice(call, change.latticeId)]
    if (lattice.shelfCode !== change.shelfId) refuse('书格不属于该书架')
    if (!isOnShelf(copy)) refuse('图书不在书架上，无法调整')
    return { copy, lattice, run: change.reportId ? runningRun(call, change.reportId) : undefined }
  })
  for (const { copy, lattice, run } of moves) {
    if (run) run.report.checkBookNum++
    const { openCityId } = pavilionOf(db, lattice.warehouseCode)!
    Object.assign(copy, { latticeId: lattice.latticeCode, warehouseId: lattice.warehouseCode, openCityId })
  }
})

post('/client/applet/bookItem/changeBookSecondHandFinenessByItem', (call) => {
  const copy = keptCopy(call, call.fields.bookItemId)
  const grade = Number(call.fields.secondHandFineness) as Fineness
  if (![1, 2, 3, 4].includes(grade)) refuse('请选择新旧程度')
  if (!isOnShelf(copy)) refuse('图书不在书架上，无法修改新旧程度')
  if (grade === sealedNew && !isSealedNew(copy)) refuse('二手图书不能改为全新图书')
  copy.secondHandFineness = grade
})

post('/client/applet/bookItem/batchOffShelf', (call) => {
  const { db, user, fields } = call
  const { warehouseCode } = keeperOf(db, user, fields.warehouseCode)
  const copies = fields.bookItemIdS.split(',').map((id) => keptCopy(call, id))
  for (const copy of copies) {
    if (copy.warehouseId !== warehouseCode || !isOnShelf(copy)) refuse('图书不在书架上，无法下架')
    if (!isPavilions(db, copy)) refuse('仅支持下架自有图书')
  }
  for (const copy of copies) {
    Object.assign(copy, { status: copyStatus.offShelf, latticeId: '' })
    endSharing(db, copy.shareId)
  }
})
