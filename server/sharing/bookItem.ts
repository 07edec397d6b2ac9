/** What a sharer sets for the own copies, and who has borrowed one. */
import { borrowTypes, isLentFree, isOnSpotOnly, mayBeSold } from '@/foundation/records/bookItem'
import { allowsFreeLoans, belongsToOrganisation } from '@/foundation/records/bookWarehouse'
import { hasJoined } from '@/organisations/shared/membershipStatus'
import { no, yes } from '../framework/codes'
import type { Db } from '../framework/records'
import { get, paged, post, refuse, type Call } from '../framework/routes'
import { copyOf, type BookItem } from '../records/copies'
import { pavilionOf } from '../records/pavilions'
import { loansOf, pastLoans, sharedBy, sharedMatching } from './sharedCopies'

/** The pavilions of organisations in which the user has books or is a member. */
get('/client/userOrganize/queryBookWarehouseOwnerOrganized', ({ db, user }) => {
  const codes = [
    ...sharedBy(db, user.userId).map(({ warehouseId }) => warehouseId),
    ...db.warehouseMembers
      .filter((member) => member.userId === user.userId && hasJoined(member))
      .map(({ warehouseCode }) => warehouseCode),
  ]
  return db.pavilions
    .filter((pavilion) => belongsToOrganisation(pavilion) && codes.includes(pavilion.warehouseCode))
    .map(({ warehouseCode, shareBookFreeType }) => ({ warehouseCode, shareBookFreeType }))
})

type Terms = Partial<Pick<BookItem, 'shareBookFreeType' | 'secondHandBookType'>>

function obstacle(db: Db, copy: BookItem, terms: Terms) {
  if (isLentFree(terms) && !allowsFreeLoans(pavilionOf(db, copy.warehouseId))) return '该书阁不支持免费借阅'
  if (isOnSpotOnly(terms) && mayBeSold(copy)) return '转卖图书不能设为仅现场翻阅'
  if (mayBeSold(terms) && isOnSpotOnly(copy)) return '仅现场翻阅的图书不能转卖'
}

/** Changes all the named copies, or none. */
function changeNamed({ db, user, fields }: Call, terms: Terms) {
  const own = sharedBy(db, user.userId)
  const copies = fields.bookItemId
    .split(',')
    .map((id) => own.find((copy) => copy.id === id) ?? refuse('图书不存在'))
  const reason = copies.map((copy) => obstacle(db, copy, terms)).find(Boolean)
  if (reason) refuse(reason)
  for (const copy of copies) Object.assign(copy, terms)
}

/** Changes those of the copies under a filter that can be changed. */
function changeMatching({ db, user, fields }: Call, terms: Terms) {
  const { categoryName, searchShareBookFreeType: shareBookFreeType } = fields
  const copies = sharedMatching(db, user.userId, { categoryName, shareBookFreeType })
  const reasons = copies.map((copy) => obstacle(db, copy, terms))
  if (reasons[0] && reasons.every(Boolean)) refuse(reasons[0])
  for (const [place, copy] of copies.entries()) if (!reasons[place]) Object.assign(copy, terms)
}

const typeOf = <Type>({ fields }: Call, types: Type[]) =>
  types.find((type) => String(type) === fields.type) ?? refuse('类型错误')
const lending = (call: Call): Terms => ({ shareBookFreeType: typeOf(call, Object.values(borrowTypes)) })
const resale = (call: Call): Terms => ({ secondHandBookType: typeOf(call, [yes, no]) })

post('/client/bookItem/changeBookFreeTypeByItem', (call) => changeNamed(call, lending(call)))
post('/client/bookItem/changeBookFreeTypeAllItem', (call) => changeMatching(call, lending(call)))
post('/client/bookItem/changeSecondHandByItem', (call) => changeNamed(call, resale(call)))
post('/client/bookItem/changeSecondHandShareItem', (call) => changeMatching(call, resale(call)))

get('/client/orderLoan/orderItemsByBookItemId', ({ db, user, fields }) => {
  const copy = copyOf(db, fields.bookItemId)
  if (copy) return paged(loansOf(db, copy), fields)
  const count = db.unQualified.find(({ id }) => id === fields.bookItemId)?.borrowingTimes ?? 0
  return paged(pastLoans(db, user.userId, count), fields)
})
