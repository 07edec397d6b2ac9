import type { TitleStock } from '@/foundation/records/bookCategory'
import {
  borrowTypes,
  isForSale,
  isOnShelf,
  isOnSpotOnly,
  isSealedNew,
  mayBeSold,
  type BookItem as SharedCopy,
} from '@/foundation/records/bookItem'
import { allowsFreeLoans, isBookshop, isForChildren, isMembersOnly } from '@/foundation/records/bookWarehouse'
import { sealedNew } from '@/foundation/records/fineness'
import { no, yes } from '../framework/codes'
import { records, type Db } from '../framework/records'
import { daysFromNow } from '../framework/time'
import { inRegion } from './regions'
import type { BookCategory } from './titles'

declare module '../framework/records' {
  interface Db {
    copies: BookItem[]
  }
}

/** `held` by an order or on loan. */
export const copyStatus = { onShelf: 1, held: 2, offShelf: 3 } as const

export interface BookItem extends SharedCopy {
  status: (typeof copyStatus)[keyof typeof copyStatus]
  shareBookFreeType: 1 | 2 | 3
  secondHandBookType: 1 | 2
  shareUserId: string
  /** The share order that it came with, where that is kept. */
  shareId?: string
  shareTime: string
  /** How often it has been lent. */
  loanTimes: number
}

records('copies', (db, random) => {
  const owners = db.users.filter(({ keeps }) => !keeps.length)
  const lattices = new Map(
    db.pavilions.map(({ warehouseCode }) => [warehouseCode, latticeCodes(db, warehouseCode)]),
  )
  const cabinets = db.lattices
    .filter(({ warehouseCode, smartLockId }) => warehouseCode === '001' && smartLockId)
    .map(({ latticeCode }) => latticeCode)
  const { paid, free, onSite } = borrowTypes
  const copies: BookItem[] = []
  db.titles.forEach((title, place) => {
    const child = title.classification1 === '09'
    const homes = db.pavilions.filter(
      (pavilion) => !isBookshop(pavilion) && (child || !isForChildren(pavilion)),
    )
    const count = place < 8 ? 14 : random.int(3, 9)
    for (let copy = 0; copy < count; copy++) {
      // The first stands where every reader may take it, mostly in the first pavilion.
      const home = copy ? random.pick(homes) : db.pavilions[place < 24 ? place % 3 : 0]!
      const fineness = copy ? random.pick([1, 1, 2, 2, 2, 3, 3, 4] as const) : 2
      const freeIfAllowed = allowsFreeLoans(home) ? free : paid
      const mostlyPaid = [paid, paid, paid, paid, paid, freeIfAllowed, freeIfAllowed, onSite] as const
      // Who borrows from the first pavilion meets a cabinet. The very first copy is on loan, from an open shelf.
      const isInCabinet = home === db.pavilions[0] && fineness !== sealedNew && copies.length > 0
      copies.push({
        id: `1000${String(10001 + copies.length * 7)}`,
        categoryId: title.id,
        warehouseId: home.warehouseCode,
        latticeId: random.pick(isInCabinet ? cabinets : lattices.get(home.warehouseCode)!),
        openCityId: home.openCityId,
        status: copyStatus.onShelf,
        shareBookFreeType: copy && fineness !== sealedNew ? random.pick(mostlyPaid) : paid,
        secondHandFineness: fineness,
        secondHandBookType: fineness === sealedNew || random.chance(0.6) ? yes : no,
        shareUserId: random.pick(owners).userId,
        shareTime: daysFromNow(-random.int(3, 400) - random()),
        loanTimes: random.int(0, 12),
      })
    }
  })
  // A pavilion for children has all the books for children.
  for (const home of db.pavilions.filter(isForChildren)) {
    const shelves = lattices.get(home.warehouseCode)!
    const wanted = db.titles.filter(({ classification1 }) => classification1 === '09')
    wanted.forEach((title, place) => {
      const like = copies.find(({ categoryId }) => categoryId === title.id)!
      copies.push({
        ...like,
        id: `1000${String(10001 + copies.length * 7)}`,
        warehouseId: home.warehouseCode,
        latticeId: shelves[place % shelves.length]!,
        openCityId: home.openCityId,
        secondHandFineness: place % 3 ? 2 : 1,
      })
    })
  }
  return copies
})

const latticeCodes = (db: Db, code: string) =>
  db.lattices.filter(({ warehouseCode }) => warehouseCode === code).map(({ latticeCode }) => latticeCode)

const grades = { 1: 'extremelyNew', 2: 'relativelyNew', 3: 'qualified', 4: 'brandNew' } as const

export const isHeld = ({ status }: BookItem) => status === copyStatus.held

/** The counters that a title or a pavilion's row shows for the given copies. */
export function stockOf(copies: BookItem[]): TitleStock {
  const shelved = copies.filter(({ status }) => status !== copyStatus.offShelf)
  const shared = shelved.filter((copy) => !isSealedNew(copy))
  const sellable = shelved.filter(mayBeSold)
  const stock = {
    stock: shared.length,
    frozen: shared.filter(isHeld).length,
    browseStock: shared.filter((copy) => isOnSpotOnly(copy) && isOnShelf(copy)).length,
    saleStock: shelved.filter(isForSale).length,
  } as TitleStock
  for (const [grade, name] of Object.entries(grades)) {
    const ofGrade = sellable.filter((copy) => copy.secondHandFineness === Number(grade))
    stock[`${name}Stock`] = ofGrade.length
    stock[`${name}Frozen`] = ofGrade.filter(isHeld).length
  }
  return stock
}

/**
 * A title with its stock as the app's lists and pages show it: in a pavilion, or in all public ones of a region or
 * everywhere.
 */
export function withStock(db: Db, title: BookCategory, { regionId = '', warehouseCode = '' } = {}) {
  const forMembers = db.pavilions.filter(isMembersOnly)
  const closed = new Set(forMembers.map((pavilion) => pavilion.warehouseCode))
  const isIn = ({ warehouseId, openCityId }: BookItem) =>
    warehouseCode ? warehouseId === warehouseCode : !closed.has(warehouseId) && inRegion(openCityId, regionId)
  const copies = db.copies.filter((copy) => copy.categoryId === title.id && isIn(copy))
  const stock = stockOf(copies)
  return { ...title, ...stock, ...(warehouseCode && { warehouseSaleStock: stock.saleStock }) }
}

export const isLendable = (copy: BookItem) => isOnShelf(copy) && !isOnSpotOnly(copy) && !isSealedNew(copy)

export const copyOf = (db: Db, itemId: string) => db.copies.find(({ id }) => id === itemId)
