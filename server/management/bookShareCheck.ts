// The keeper's check of a share order: its rows, their saving, the audit, and own books entered without an order.
import { isSealedNew, mayBeSold } from '@/foundation/records/bookItem'
import { isForChildren, labelPrinting } from '@/foundation/records/bookWarehouse'
import type { Fineness } from '@/foundation/records/fineness'
import type { CheckChanges, CheckLists, QualifiedRow } from '@/management/intake/verify/checkRows'
import { finenessTypes } from '@/management/intake/verify/grades'
import { isShareIn } from '@/sharing/shared/shareRules'
import { no, yes } from '../framework/codes'
import { orderNumber } from '../framework/ids'
import { records, type Db } from '../framework/records'
import { get, post, refuse, type Call } from '../framework/routes'
import { pavilionOf } from '../records/pavilions'
import { copiesOfShare, makeCopy, makeShare, shareRow, type BookShare } from '../records/shares'
import { titleOf } from '../records/titles'
import * as steps from '../sharing/shareSteps'
import { catalogueEntry } from './bookCategory'
import { keeperOf, needKeeper } from './keepers'

/**
 * Declaration merging gives `db.gradings` its type; the `records` call below supplies the value
 * under the same key, so both have to be renamed together.
 */
declare module '../framework/records' {
  interface Db {
    /** How the keeper graded a copy, by its id. */
    gradings: Record<string, QualifiedRow>
  }
}

// Starts empty: a copy gets its entry in `checkOf`, and until then the detail route falls back on
// defaults.
records('gradings', () => ({}))

/** The order of the request's `shareId`, for a keeper of its pavilion. */
export function keptShare({ db, user, fields }: Call, shareId = fields.shareId) {
  // The general keeper check can run at once, but the check for the pavilion has to wait for the
  // order, because the pavilion is read from the order and not from the request.
  needKeeper(user)
  const share = db.bookShares.find(({ id }) => id === shareId) ?? refuse('共享订单不存在')
  keeperOf(db, user, share.warehouseId)
  return share
}

get('/client/applet/bookShare/detail', (call) => {
  const share = keptShare(call)
  return {
    ...shareRow(call.db, share),
    warehouseType: pavilionOf(call.db, share.warehouseId)?.warehouseType,
    ownerName: call.db.users.find(({ userId }) => userId === share.ownerId)?.userName,
  }
})

get('/client/applet/bookShare/detailItemWithQualified', (call): CheckLists => {
  const { db } = call
  const share = keptShare(call)
  // The order of the spreads matters. `id` follows the catalogue entry so that it is the copy's
  // own, and the stored grading comes last so that it replaces the default rate and page quality.
  // A copy without a grading spreads undefined, which adds nothing and leaves the defaults.
  return {
    qualifieds: copiesOfShare(db, share).map((copy) => ({
      ...catalogueEntry(db, titleOf(db, copy.categoryId)!),
      id: copy.id,
      secondHandFineness: copy.secondHandFineness,
      depreciationRate: '0.9',
      pageQuality: '1',
      secondHandFinenessType: isSealedNew(copy) ? finenessTypes.sealed : finenessTypes.used,
      appearance: isSealedNew(copy) ? '1' : String(copy.secondHandFineness),
      ...db.gradings[copy.id],
    })),
    unqualified: share.unqualified.map((row) => {
      // A row may lack a title id, or name a title that isn't found; it is then listed with empty
      // name and author instead of failing the whole answer.
      const { categoryName = '', author = '' } = titleOf(db, row.categoryId ?? '') ?? {}
      return { ...row, categoryName, author }
    }),
  }
})

/** Rows without an id are new, those with one replace their stored row, and only the named ids are deleted. */
function revised<Sent extends { id?: string | null }, Stored extends { id: string }>(
  stored: Stored[],
  sent: Sent[],
  deletedIds: string,
  store: (row: Sent, old?: Stored) => Stored,
) {
  // Each sent row goes through `store`, which also gives new rows their id. An id that isn't among
  // the stored rows is refused rather than taken as new.
  const rows = sent.map((row) =>
    store(row, row.id ? (stored.find(({ id }) => id === row.id) ?? refuse('核验记录不存在')) : undefined),
  )
  // Leaving a row out of the request doesn't delete it. With a, b and c stored, b and a new row n
  // sent, and c named for deletion, a and c are unmentioned, and the result is a, b, n.
  const unmentioned = stored.filter(({ id }) => !sent.some((row) => row.id === id))
  // Deletion is applied last, so a row that is both sent and named for deletion goes. Splitting
  // compares whole ids: naming UQ1 leaves UQ12 alone.
  return [...unmentioned, ...rows].filter(({ id }) => !deletedIds.split(',').includes(id))
}

/**
 * Turns the request into the check that saving, committing and entering own books all hand to
 * their step. The order's row lists are not assigned here, but gradings are written while the rows
 * are being mapped.
 */
function checkOf(share: BookShare, { db, user, fields, body }: Call<CheckChanges>): steps.Check {
  const qualifieds = revised(
    share.qualifieds,
    body.qualifieds,
    fields.deleteQualifiedItemsIds,
    (row, old) => {
      const title = titleOf(db, row.categoryId ?? '') ?? refuse('图书不存在')
      const secondHandFineness = Number(row.secondHandFineness) as Fineness
      // The cast above checks nothing at run time, so this line is what keeps the value in range.
      // A missing grade becomes NaN or 0, and both are refused, as are 5 and 2.5.
      if (![1, 2, 3, 4].includes(secondHandFineness)) refuse('请选择新旧程度')
      // For a known row the old copy is spread first, so its id and other fields are passed on
      // while title and fineness come from the request. For a new row `old` is undefined and adds
      // nothing.
      const copy = makeCopy(db, share, title.id, { ...old, categoryId: title.id, secondHandFineness })
      const { depreciationRate, pageQuality, managerImgId } = row
      // Has to follow `makeCopy`, since a new copy has no id before that. The whole entry is
      // replaced, so a value missing from this request is not kept from the last one.
      db.gradings[copy.id] = { depreciationRate, pageQuality, managerImgId }
      return copy
    },
  )
  // The generated id stands before the spread of `old`, so a stored row keeps its id and only a
  // new one takes the fresh one. The fields after the spread always come from the request.
  const unqualified = revised(
    share.unqualified,
    body.unqualified,
    fields.deleteUnQualifiedItemIds,
    (row, old) => ({
      id: `UQ${orderNumber()}`,
      ...old,
      bookNum: Number(row.bookNum),
      reasion: row.reasion ?? '',
      dealType: Number(row.dealType),
      qualifiedImg: row.qualifiedImg ?? '',
    }),
  )
  // `qualifiedAdditionalNum` counts the volumes beyond the first of each copy: titles of 1, 3 and
  // 2 volumes add 0 + 2 + 1 = 3.
  return {
    qualifieds,
    unqualified,
    checkAccount: user.userName,
    childrenBookNum: Number(fields.childrenBookNum),
    otherBookNum: Number(fields.otherBookNum),
    qualifiedAdditionalNum: qualifieds.reduce(
      (sum, { categoryId }) => sum + volumesOf(db, categoryId) - 1,
      0,
    ),
  }
}

/**
 * With `||`, a missing note (NaN) and an empty or zero number all become 1. The sum in `checkOf`
 * then adds 0 for such a title instead of NaN or -1.
 */
const volumesOf = (db: Db, categoryId: string) => Number(db.titleNotes[categoryId]?.bookNum) || 1

post<CheckChanges>('/client/applet/bookShare/checkSave', (call) => {
  const share = keptShare(call)
  steps.saveCheck(share, checkOf(share, call))
})

post<CheckChanges>('/client/applet/bookShare/checkCommit', (call) => {
  const share = keptShare(call)
  // The commit brings its own rows, built just as for a save; rows it leaves out are filled in
  // from the stored ones by `revised`.
  steps.commitCheck(share, checkOf(share, call))
})

post('/client/applet/bookShare/verify', (call) => {
  const { db, fields } = call
  const share = keptShare(call)
  const passes = fields.verify === '1'
  // Any value other than '1' rejects. Arguments are evaluated first, so without a reason the
  // request is refused before `rejectAudit` runs.
  if (!passes) return steps.rejectAudit(share, fields.reasion || refuse('请填写不通过的原因'))
  steps.passAudit(db, share)
  const { sharePrintlnType } = pavilionOf(db, share.warehouseId)!
  // The state is looked at after `passAudit`, so the order is labelled here only if it now stands
  // at 'audited' and its pavilion prints labels while entering.
  if (isShareIn(share, 'audited') && sharePrintlnType === labelPrinting.whileEntering) steps.label(share)
})

/** An organisation's books are booked on the keeper who enters them. */
export function ownOrder({ db, user, fields }: Call) {
  const pavilion = keeperOf(db, user, fields.warehouseCode)
  const forOrganisation = fields.createUserType === '1'
  // For an organisation the `userId` field is not read at all. Otherwise it has to name a known
  // user, or making the order is refused below.
  const owner = forOrganisation ? user : db.users.find(({ userId }) => userId === fields.userId)
  return makeShare(db, {
    ownerId: owner?.userId ?? refuse('用户不存在'),
    warehouseId: pavilion.warehouseCode,
    organizeId: forOrganisation ? pavilion.ownerId : '',
    shareBookFreeType: Number(fields.shareBookFreeType) as 1 | 2 | 3,
    secondHandBookType: mayBeSold(fields) ? yes : no,
    remark: fields.remark,
    mobile: fields.mobile,
    told: true,
  })
}

// Both paths share one handler and differ only in the state the order ends in; `as const` keeps
// the two states as literal types.
for (const [path, state] of [
  ['/client/applet/bookShare/addCheckShare', 'audited'],
  ['/client/applet/bookShare/addCheckShareAutoPrintln', 'labelled'],
] as const)
  post<CheckChanges>(path, (call) => {
    // The order must exist before `checkOf` runs, because copies are made for it. The id is
    // returned so that the caller can name a newly made order in a later request.
    const share = call.fields.shareId ? keptShare(call) : ownOrder(call)
    steps.enterOwnBooks(call.db, share, checkOf(share, call), state)
    return { id: share.id }
  })

/** An order without children's books goes on to a pavilion for all readers. */
post('/client/bookShare/exchangeOrder', (call) => {
  const share = keptShare(call)
  if (!isShareIn(share, 'received')) refuse('当前状态不可进行此操作')
  const next = call.db.pavilions.find((pavilion) => !isForChildren(pavilion))!
  // Changing `warehouseId` also hands over the rights: from here on `keptShare` asks for a keeper
  // of the new pavilion.
  Object.assign(share, { warehouseId: next.warehouseCode, otherBookNum: Number(call.fields.otherBookNum) })
})
