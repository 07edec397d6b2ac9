/** Share orders in every state. How one moves on stands in `sharing/shareSteps.ts`. */
import { borrowTypes } from '@/foundation/records/bookItem'
import { isMembersOnly } from '@/foundation/records/bookWarehouse'
import { collectTypes } from '@/foundation/records/collectTypes'
import { dealTypes } from '@/sharing/orders/handlingCodes'
import type { FullBookShare } from '@/sharing/shared/bookShare'
import { isByCourier, shareOrderStatus, type ShareState } from '@/sharing/shared/shareRules'
import { no, yes } from '../framework/codes'
import { orderNumber } from '../framework/ids'
import type { Random } from '../framework/random'
import { records, type Db } from '../framework/records'
import { daysFromNow, timeOf, timeText } from '../framework/time'
import { bookPhoto } from '../pictures/still'
import { copyStatus, type BookItem } from './copies'
import { pavilionOf } from './pavilions'
import { withCommas } from './purchases'
import { titleOf } from './titles'
import { keepPicture } from './uploads'

declare module '../framework/records' {
  interface Db {
    bookShares: BookShare[]
    copyNumbers: { next: number }
  }
}

/** Books that the keeper has rejected at the check. The audit makes an `unQualified` record of each row. */
export interface RejectedRow {
  id: string
  categoryId?: string
  bookNum: number
  /** Reason ids joined by commas, then "@@@@" and a free text. */
  reasion: string
  /** The keeper's proposal, see `dealTypes`. */
  dealType: number
  qualifiedImg: string
}

export interface BookShare extends Omit<FullBookShare, 'imageId' | 'bookCategoryNames'> {
  ownerId: string
  organizeId: string
  cancelReason: string
  /** The sharer has been told that the check is done. */
  told: boolean
  /** The good books of the check, until shelving moves them to `db.copies`. */
  qualifieds: BookItem[]
  unqualified: RejectedRow[]
}

export function makeShare(
  db: Db,
  given: Partial<BookShare> & Pick<BookShare, 'ownerId' | 'warehouseId'>,
  random?: Random,
): BookShare {
  const owner = db.users.find(({ userId }) => userId === given.ownerId)!
  return {
    id: `GX${orderNumber(random)}`,
    status: shareOrderStatus.waiting,
    collectType: collectTypes.self,
    shareBookNo: 1,
    checkQualifiedNo: 0,
    qualifiedAdditionalNum: 0,
    secondHandBookType: yes,
    shareBookFreeType: isMembersOnly(pavilionOf(db, given.warehouseId)) ? borrowTypes.free : borrowTypes.paid,
    ownerShareBookNo: owner.shareBookNo,
    contactName: owner.userName,
    mobile: owner.mobile,
    createTime: timeText(),
    adress: '',
    remark: '',
    shareImage: '',
    unReceivedReason: '',
    userReceivedRemark: '',
    transFee: 0,
    bookWeight: 0,
    expressCompany: '',
    expressOrderId: '',
    verifyTime: '',
    checkAccount: '',
    verifyReasion: '',
    childrenBookNum: 0,
    otherBookNum: 0,
    organizeId: '',
    cancelReason: '',
    told: false,
    qualifieds: [],
    unqualified: [],
    ...given,
  }
}

/** A copy for a good book of the check, not yet on a shelf. */
export function makeCopy(db: Db, share: BookShare, categoryId: string, given: Partial<BookItem> = {}) {
  const copy: BookItem = {
    id: `2000${String(10_001 + 7 * db.copyNumbers.next++)}`,
    categoryId,
    shareId: share.id,
    shareUserId: share.ownerId,
    shareTime: share.createTime,
    warehouseId: share.warehouseId,
    latticeId: '',
    openCityId: pavilionOf(db, share.warehouseId)!.openCityId,
    status: copyStatus.offShelf,
    shareBookFreeType: share.shareBookFreeType,
    secondHandBookType: share.secondHandBookType,
    secondHandFineness: 2,
    loanTimes: 0,
    ...given,
  }
  return copy
}

/** The copies of an order, shelved or not. */
export const copiesOfShare = (db: Db, share: BookShare) => [
  ...share.qualifieds,
  ...db.copies.filter(({ shareId }) => shareId === share.id),
]

/** An order as the app gets it. */
export function shareRow(db: Db, share: BookShare): FullBookShare & Pick<BookShare, 'ownerId'> {
  const { told: _t, qualifieds: _q, unqualified: _u, organizeId: _o, cancelReason: _c, ...row } = share
  const copies = share.verifyTime ? copiesOfShare(db, share) : []
  const titles = copies.map(({ categoryId }) => titleOf(db, categoryId)!)
  return {
    ...row,
    imageId: withCommas(titles.map(({ smallImgId }) => smallImgId)),
    bookCategoryNames: withCommas(titles.map(({ categoryName }) => categoryName)),
  }
}

export const parcelOf = (bookWeight: number, random?: Random) => ({
  bookWeight,
  transFee: Math.round((12 + Math.max(0, bookWeight - 1) * 2) * 80) / 100,
  expressCompany: '京东快递',
  expressOrderId: `JD${orderNumber(random)}`,
})

type Seed = [state: ShareState, age: number, warehouseId: string, given?: Partial<BookShare>]

const byCourier = {
  collectType: collectTypes.courier,
  adress: '山东省济南市历下区文化东路88号4号楼2单元501室',
} as const

/** The usual reader's orders that have no copies on a shelf. */
const seeds: Seed[] = [
  ['freightDue', 0.5, '001', { ...byCourier, transFee: 14, bookWeight: 3.8 }],
  ['waiting', 1.5, '001', { remark: '周六上午送到' }],
  ['waiting', 1.6, '003', byCourier],
  ['inTransit', 2.2, '001', { ...byCourier, expressCompany: '顺丰速运', expressOrderId: 'SF1380271946502' }],
  ['droppedOff', 2.5, '001'],
  ['waiting', 3.5, '002', { unReceivedReason: '共享篮里没有找到这批图书' }],
  ['received', 4, '001'],
  ['checkSaved', 4.5, '001', byCourier],
  ['checkCommitted', 5, '001'],
  ['checkRejected', 5.5, '001', { verifyReasion: '有两本书的品相与照片不符' }],
  ['audited', 6, '001', { qualifiedAdditionalNum: 2 }],
  ['labelled', 7, '001', { secondHandBookType: no }],
  ['delivered', 8, '001', byCourier],
  ['taken', 9, '004', byCourier],
  ['checkFailed', 21, '002'],
  ['cancelled', 26, '001', { cancelReason: '图书本数不对。' }],
  ['ended', 420, '003', { checkQualifiedNo: 5 }],
]

const checked: ShareState[] = ['checkSaved', 'checkCommitted', 'checkRejected', 'audited', 'labelled']
const audited: ShareState[] = ['audited', 'labelled', 'shared', 'ended', 'checkFailed']
const reasons = ['5', '1,2', '4,6@@@@内页有大片水渍', '3']

function seed(db: Db, random: Random, ownerId: string, [state, age, warehouseId, given]: Seed) {
  const share = makeShare(
    db,
    { ownerId, warehouseId, status: shareOrderStatus[state], createTime: daysFromNow(-age), shareBookNo: 7 },
    random,
  )
  const photo = (name: string, title = random.pick(db.titles)) =>
    keepPicture(db, `share-${name}-${random.hex(6)}`, () => bookPhoto(title, name + title.id))

  if (isByCourier(given)) {
    const { expressCompany, expressOrderId, ...weighed } = parcelOf(3, random)
    Object.assign(share, { expressCompany, expressOrderId }, state !== 'waiting' && weighed)
  } else if (state !== 'cancelled' && (state !== 'waiting' || given?.unReceivedReason))
    share.shareImage = photo('drop')
  Object.assign(share, given)

  if (checked.includes(state)) {
    share.qualifieds = random.some(db.titles, 5).map(({ id }) => makeCopy(db, share, id))
    share.checkQualifiedNo = 5
  }
  if (checked.includes(state) || audited.includes(state)) {
    const rejected = random.some(db.titles, state === 'checkFailed' || age < 15 ? 2 : 0)
    share.unqualified = rejected.map((title) => ({
      id: `UQ${orderNumber(random)}`,
      categoryId: title.id,
      bookNum: 1,
      reasion: random.pick(reasons),
      dealType: random.pick([dealTypes.donate, dealTypes.recycle]),
      qualifiedImg: photo('rejected', title),
    }))
    share.shareBookNo = share.checkQualifiedNo + rejected.length
    share.checkAccount = '陈店长'
  }
  if (audited.includes(state)) Object.assign(share, { verifyTime: daysFromNow(1 - age), told: true })
  return share
}

/** The order with which these copies of one sharer came to their pavilion. */
function shelvedShare(db: Db, random: Random, copies: BookItem[], age?: number) {
  const { shareUserId, warehouseId } = copies[0]!
  age ??= (db.madeAt - Math.min(...copies.map(({ shareTime }) => timeOf(shareTime)))) / 86_400_000 + 2
  const share = seed(db, random, shareUserId, [
    'shared',
    age,
    warehouseId,
    { checkQualifiedNo: copies.length },
  ])
  for (const copy of copies) copy.shareId = share.id
  return share
}

const byPavilion = (db: Db, userId: string) =>
  db.pavilions
    .map(({ warehouseCode }) =>
      db.copies.filter((copy) => copy.shareUserId === userId && copy.warehouseId === warehouseCode),
    )
    .filter((copies) => copies.length)

records('copyNumbers', () => ({ next: 0 }))

records('bookShares', (db, random) => [
  // One reader has yet to be told of one finished check, another of two.
  ...[...byPavilion(db, 'U1002').slice(0, 1), ...byPavilion(db, 'U1004').slice(0, 2)].map((copies) => ({
    ...shelvedShare(db, random, copies, 9),
    told: false,
  })),
  ...seeds.map((given) => seed(db, random, 'U1001', given)),
  ...byPavilion(db, 'U1001').map((copies, place) => shelvedShare(db, random, copies, place ? undefined : 12)),
  // This pavilion takes shares into a cabinet.
  seed(db, random, 'U1001', ['waiting', 4.2, '006']),
])
