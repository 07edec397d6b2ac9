import type { LocalServer } from '../../server/index'
import type { BookItem } from '../../server/records/copies'
import { titleNamed } from '../../server/records/titles'

type Db = LocalServer['db']

/** One more copy of a title that a pavilion sells. */
export function shelve(
  db: Db,
  name: string,
  warehouseId: string,
  secondHandFineness: BookItem['secondHandFineness'],
) {
  const { latticeId, openCityId } = db.copies.find((copy) => copy.warehouseId === warehouseId)!
  const like = db.copies.find(({ categoryId }) => categoryId === titleNamed(db, name).id)!
  const own = {
    id: `1000${80_001 + db.copies.length}`,
    secondHandBookType: 1,
    shareBookFreeType: 1,
    status: 1,
  } as const
  const copy: BookItem = { ...like, ...own, warehouseId, latticeId, openCityId, secondHandFineness }
  db.copies.push(copy)
  return copy
}

/** What the book page leaves for the checkout of these copies, each in a pavilion of its own. */
export function usedCopies(db: Db, ...copies: BookItem[]) {
  const settlementNew = copies.map(({ id, categoryId, warehouseId, latticeId, secondHandFineness }) => ({
    warehouse: db.pavilions.find(({ warehouseCode }) => warehouseCode === warehouseId)!.warehouse,
    warehouseCode: warehouseId,
    list: [
      {
        ...db.titles.find((title) => title.id === categoryId)!,
        bookItemId: id,
        latticeId,
        secondHandFineness,
      },
    ],
  }))
  return { settlementNew, settlement: { bookList: settlementNew.flatMap(({ list }) => list), day: 7 } }
}

const addressOf = (db: Db) => db.addresses.find(({ userId }) => userId === 'U1001')!

export function newBook(db: Db) {
  const title = db.titles.find(({ newBookId }) => newBookId)!
  return {
    address: addressOf(db),
    settlement: { bookList: [{ ...title, amount: 1 }], day: 7, booktype: 1 as const },
  }
}

export function groupBuy(db: Db) {
  const { id: groupId, groupName, categoryNames } = db.groupActivities[0]!
  const bookList = db.titles
    .filter(({ categoryName }) => categoryNames.includes(`《${categoryName}》`))
    .map((title) => ({ ...title, amount: 1 }))
  return {
    address: addressOf(db),
    settlement: { bookList, day: 7, booktype: 4 as const, groupId, groupName },
  }
}
