// A keeper builds, changes and removes shelves, and marks lattices as full.
import { isCabinet, isEnabled, shelfKinds, shelfStatus } from '@/management/common/shelfCodes'
import type { Db } from '../framework/records'
import { get, post, refuse, remove, type Call } from '../framework/routes'
import { copyStatus } from '../records/copies'
import { latticesOf, type BookLattice, type BookShelf } from '../records/shelves'
import { keeperOf } from './keepers'

function keptShelf({ db, user, fields }: Call) {
  const shelf = db.shelves.find(({ shelfCode }) => shelfCode === fields.shelfCode) ?? refuse('书架不存在')
  // The pavilion is taken from the stored shelf, so naming another pavilion in the request makes
  // no difference.
  keeperOf(db, user, shelf.warehouseCode)
  return shelf
}

/**
 * Returns the stored record itself, so assigning to the result changes the lattice, as the
 * capacity update at the end does.
 */
export function keptLattice({ db, user }: Call, code: string) {
  const lattice = db.lattices.find(({ latticeCode }) => latticeCode === code) ?? refuse('书格不存在')
  keeperOf(db, user, lattice.warehouseCode)
  return lattice
}

/**
 * Also turns away what `Number` makes of bad input: NaN for 'abc' and 0 for an empty text. 1 and
 * 100 are both allowed.
 */
const isSize = (size: number) => Number.isInteger(size) && size >= 1 && size <= 100

function shapeIn({ fields }: Call) {
  const [shelfLayers, shelfLattices] = [Number(fields.shelfLayers), Number(fields.shelfLattices)]
  if (!isSize(shelfLayers) || !isSize(shelfLattices)) refuse('书架层数和列数需为1-100的整数')
  const createShelfType = isCabinet(fields) ? shelfKinds.cabinet : shelfKinds.ordinary
  return { shelfLayers, shelfLattices, createShelfType }
}

/** Only cabinets of up to two columns name them L and R. A new lattice has no lock yet. */
function plannedLattices(shelf: BookShelf) {
  // The kind is changed only in the copy given to `latticesOf`. A cabinet of three columns is
  // planned as an ordinary shelf, yet its record still says cabinet.
  const createShelfType = shelf.shelfLattices > 2 ? shelfKinds.ordinary : shelf.createShelfType
  return latticesOf({ ...shelf, createShelfType }).map((lattice) => ({ ...lattice, smartLockId: '' }))
}

const latticesOn = (db: Db, shelf: BookShelf) =>
  db.lattices.filter(({ shelfCode }) => shelfCode === shelf.shelfCode)

/** Refuses when a lattice that isn't among those that stay still has a book or a lock. */
function checkDropping(db: Db, shelf: BookShelf, staying: BookLattice[]) {
  // An empty `staying` means that every lattice of the shelf is checked, which is what deleting a
  // shelf relies on.
  const codes = new Set(staying.map(({ latticeCode }) => latticeCode))
  for (const { latticeCode, smartLockId } of latticesOn(db, shelf)) {
    if (codes.has(latticeCode)) continue
    const copies = db.copies.filter(({ latticeId }) => latticeId === latticeCode)
    // Copies that are off the shelf may still name the lattice, but they don't keep it from being
    // dropped.
    if (copies.some(({ status }) => status !== copyStatus.offShelf)) refuse('书格中还有图书，请先移走')
    if (smartLockId) refuse('书格已绑定智能锁，请先解绑')
  }
}

function replaceLattices(db: Db, shelf: BookShelf, lattices: BookLattice[]) {
  // `latticesOn` filters into a new array, so removing from `db.lattices` inside the loop skips
  // none. Books and locks are not looked at here.
  for (const lattice of latticesOn(db, shelf)) remove(db.lattices, lattice)
  db.lattices.push(...lattices)
}

/** `shelfCode` is the bare number here. */
post('/client/applet/bookShelf/add', (call) => {
  const { db, user, fields } = call
  const { warehouseCode } = keeperOf(db, user, fields.warehouseCode)
  // The hyphen is reserved for joining the two parts: pavilion 001 and number A1 give 001-A1. The
  // `+` refuses an empty number as well.
  if (!/^[^-#,\s]+$/.test(fields.shelfCode)) refuse('书架编号不能包含空格或 - # , 符号')
  const shelfCode = `${warehouseCode}-${fields.shelfCode}`
  // The full code is compared, so two pavilions may use the same number.
  if (db.shelves.some((shelf) => shelf.shelfCode === shelfCode)) refuse('书架编号已存在')
  // `shapeIn` can still refuse while the argument is being built, and then nothing is pushed. The
  // new shelf has no lattices until `createLattice` is called.
  db.shelves.push({ shelfCode, warehouseCode, ...shapeIn(call), status: shelfStatus.built, bookSpecs: '1' })
})

post('/client/applet/bookShelf/update', (call) => {
  const shelf = keptShelf(call)
  if (isEnabled(shelf)) refuse('已启用的书架不能修改')
  // The new shape is tried on a merged copy, so a refusal leaves the shelf as it was. The stored
  // lattices don't change here; `createLattice` brings them in line afterwards.
  checkDropping(call.db, shelf, plannedLattices({ ...shelf, ...shapeIn(call) }))
  Object.assign(shelf, shapeIn(call))
})

/** A repeat adds or drops only the difference. */
post('/client/applet/bookShelf/createLattice', (call) => {
  const shelf = keptShelf(call)
  // The sent column count is only compared. The plan uses the stored shape, so a new shape has to
  // go through the update first.
  if (Number(call.fields.shelfLattices) !== shelf.shelfLattices) refuse('列数与书架不一致')
  const known = new Map(latticesOn(call.db, shelf).map((lattice) => [lattice.latticeCode, lattice]))
  // A lattice whose code is already stored stays the same object and so keeps its lock and
  // capacity; the planned one would have an empty lock.
  const lattices = plannedLattices(shelf).map((lattice) => known.get(lattice.latticeCode) ?? lattice)
  replaceLattices(call.db, shelf, lattices)
})

// `void` drops the value of the assignment, so the handler answers with no data.
post('/client/applet/bookShelf/enable', (call) => void (keptShelf(call).status = shelfStatus.enabled))
post('/client/applet/bookShelf/disable', (call) => void (keptShelf(call).status = shelfStatus.disabled))

post('/client/applet/bookShelf/delete', (call) => {
  const shelf = keptShelf(call)
  if (isEnabled(shelf)) refuse('已启用的书架不能删除')
  // The check comes before the first removal, so a refused request leaves the shelf with all its
  // lattices.
  checkDropping(call.db, shelf, [])
  replaceLattices(call.db, shelf, [])
  remove(call.db.shelves, shelf)
})

get('/client/applet/bookLattice/queryAll', ({ db, user, fields }) => {
  keeperOf(db, user, fields.warehouseCode)
  // Any part of a code matches, and an empty text matches every lattice of the pavilion.
  return db.lattices.filter(
    ({ warehouseCode, latticeCode }) =>
      warehouseCode === fields.warehouseCode && latticeCode.includes(fields.latticeCode),
  )
})

post('/client/applet/bookLattice/update', (call) => {
  const { latticeCode, capacityMaxType } = call.fields
  // Compared as text, and refused before the lattice is looked up.
  if (capacityMaxType !== '1' && capacityMaxType !== '2') refuse('参数格式不正确')
  keptLattice(call, latticeCode).capacityMaxType = capacityMaxType
})
