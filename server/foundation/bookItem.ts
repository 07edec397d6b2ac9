import type { Sharer } from '@/bookdetail/usePosts'
import {
  isForSale,
  isLentFree,
  isOnShelf,
  type FinenessGroup,
  type PavilionStockRow,
} from '@/foundation/records/bookItem'
import { isAmong } from '../framework/filters'
import type { Db } from '../framework/records'
import { get, paged } from '../framework/routes'
import { copyStatus, isLendable, stockOf } from '../records/copies'
import { isOpenToAll, pavilionOf } from '../records/pavilions'
import { titleOf } from '../records/titles'
import { byDistance, findPavilions } from './bookWarehouse'

/** The copies of a title on the shelves of a pavilion, those that can be had first. */
export const shelved = (db: Db, categoryId: string, warehouseCode: string) =>
  db.copies
    .filter(
      (copy) =>
        copy.categoryId === categoryId &&
        copy.warehouseId === warehouseCode &&
        copy.status !== copyStatus.offShelf,
    )
    .sort((one, other) => one.status - other.status)

/** What a reader finds who looks for the title in a pavilion. */
get('/client/bookItem/assignBookFindWarehouse', ({ db, fields }) => {
  const copies = shelved(db, fields.categoryId, fields.warehouseCode)
  return copies.find(isLendable) ?? copies.find(isForSale) ?? copies[0]
})

get('/client/bookItem/queryItemByFineness', ({ db, fields }): FinenessGroup[] => {
  const copies = shelved(db, fields.categoryId, fields.warehouseCode).filter(isForSale)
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
  const pavilions = asked ? byDistance([asked], fields) : findPavilions(db, fields).filter(isOpenToAll)
  const canBeHad = { 1: isLendable, 2: isForSale }[secondType] ?? isOnShelf
  return pavilions.flatMap((pavilion) => {
    const copies = shelved(db, categoryId, pavilion.warehouseCode).filter(
      (copy) => !secondHandFineness || String(copy.secondHandFineness) === secondHandFineness,
    )
    const found = copies.filter(canBeHad)
    if (!found.length) return []
    const lendable = copies.filter(isLendable)
    const free = lendable.filter(isLentFree).length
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
  const readers = [...new Set(copies.map(({ shareUserId }) => shareUserId))]
  const sharers = readers.map((userId): Sharer => {
    const { userName, userImage } = db.users.find((user) => user.userId === userId)!
    const shareNo = db.copies.filter(({ shareUserId }) => shareUserId === userId).length
    return { userId, userImage, nickname: userName, shareNo }
  })
  return paged(sharers, fields)
})

/** Copies of a pavilion with what lists show of their titles. */
get('/client/bookItem/query', ({ db, fields }) => {
  const copies = db.copies.flatMap((copy) => {
    const wanted =
      isAmong(fields.warehouseList || fields.warehouseCode, copy.warehouseId) &&
      isAmong(fields.latticeEqualsId, copy.latticeId) &&
      isAmong(fields.statusArr, copy.status) &&
      isAmong(fields.shareBookFreeType, copy.shareBookFreeType)
    const title = wanted && titleOf(db, copy.categoryId)
    if (!title || !isAmong(fields.classification1, title.classification1)) return []
    const { categoryName, author, frontImgId, smallImgId } = title
    return { ...copy, categoryName, author, frontImgId, smallImgId }
  })
  return paged(copies, fields)
})
