// What the home tab shows beyond the shell's own blocks.
import type { BookCategoryRecording } from '@/discovery/recordings'
import type { ActivityInfo } from '@/discovery/home/activityInfo'
import { newId } from './framework/ids'
import { records, type Db } from './framework/records'
import { get, paged, refuse } from './framework/routes'
import { timeOf } from './framework/time'
import { byDistance } from './pavilions'
import { kilometres, placeOf } from './records/places'
import { pavilionOf } from './records/pavilions'
import { titleOf } from './records/titles'
import { faceOf } from './records/users'
import type { WarehouseMember } from './warehouseAccess'

declare module './framework/records' {
  interface Db {
    unreadMessages: UnreadMessages[]
    organizePages: OrganizePage[]
  }
}

interface UnreadMessages {
  userId: string
  order: number
  afterSale: number
  platform: number
  chats: number
}

interface OrganizePage {
  id: string
  organizeName: string
  displayName: string
  title: string
  imageId: string
  warehouseCodes: string[]
}

records('unreadMessages', () => [{ userId: 'U1001', order: 1, afterSale: 0, platform: 1, chats: 1 }])

records('organizePages', (_db, random) => [
  {
    id: newId('OP', random),
    organizeName: '泉城读书联盟',
    displayName: '泉城读书',
    title: '一城泉水，半城书香',
    imageId: 'scene-7',
    warehouseCodes: ['001', '002', '004', '006'],
  },
])

get('/client/personalBookstore/notifications/unread', ({ db, user }) => {
  const unread = db.unreadMessages.find(({ userId }) => userId === user.userId)
  return { order: unread?.order ?? 0, afterSale: unread?.afterSale ?? 0, platform: unread?.platform ?? 0 }
})

get(
  '/client/chatRoom/unread',
  ({ db, user }) => db.unreadMessages.find(({ userId }) => userId === user.userId)?.chats ?? 0,
)

const pavilionsOf = (db: Db, page?: OrganizePage) =>
  db.pavilions.filter(({ warehouseCode }) => page?.warehouseCodes.includes(warehouseCode))

/** Pages near a place, the one with the nearest pavilion first. */
get('/client/organizePage/query', ({ db, fields }) => {
  const place = placeOf(fields)
  const away = (page: OrganizePage) =>
    place ? Math.min(...pavilionsOf(db, page).map((pavilion) => kilometres(pavilion, place))) : 0
  const near = db.organizePages.filter((page) => away(page) < 50)
  return paged(
    near.sort((one, other) => away(one) - away(other)),
    fields,
  )
})

get('/client/organizePage/warehouses', ({ db, fields }) => {
  const page = db.organizePages.find(({ id }) => id === fields.id)
  return paged(byDistance(pavilionsOf(db, page), fields), fields)
})

/** The applications that wait for whoever keeps the pavilions, by organisation. */
get('/client/userOrganize/queryUserJoinApplyList', ({ db, user: { keeps } }) => {
  const groups: Record<string, { userOrganizeJoinApplyList: WarehouseMember[] }> = {}
  for (const member of db.warehouseMembers) {
    const { status, warehouseCode } = member
    if (status !== 1 || !(keeps.includes('-1') || keeps.includes(warehouseCode))) continue
    const { ownerId } = pavilionOf(db, warehouseCode)!
    groups[ownerId] ??= { userOrganizeJoinApplyList: [] }
    groups[ownerId].userOrganizeJoinApplyList.push(member)
  }
  return Object.values(groups)
})

get('/client/bookList/queryCurrentUserBookListTotalReadCount', ({ db, user }) => {
  const own = new Set(db.bookLists.filter(({ userId }) => userId === user.userId).map(({ id }) => id))
  const books = db.bookListItems.filter(({ bookListId }) => own.has(bookListId))
  return {
    readFinishNum: books.filter(({ readStatus }) => readStatus === 2).length,
    readTotal: books.length,
  }
})

get('/client/userPunchClock/query', ({ db, user, fields }) =>
  paged(
    db.clockIns
      .filter(({ userId }) => userId === user.userId)
      .sort((one, other) => other.createTime.localeCompare(one.createTime)),
    fields,
  ),
)

get('/client/userReadTimeStat/detail', ({ db, user }) => {
  const own = db.clockIns.filter(({ userId }) => userId === user.userId)
  return { totalClockDay: new Set(own.map(({ createTime }) => createTime.slice(0, 10))).size }
})

get('/client/bookCategoryRecording/query', ({ db, fields }) =>
  paged<BookCategoryRecording>(db.recordings, fields),
)

/** What readers have lately shared, borrowed and brought back. */
get('/client/activityInfo/query', ({ db }) => {
  const shares = db.copies
    .toSorted((one, other) => other.shareTime.localeCompare(one.shareTime))
    .slice(0, 20)
    .map((copy): ActivityInfo => {
      const { userName, userImage } = faceOf(db, copy.shareUserId)
      const income = copy.loanTimes > 5 && { type: 4, amount: Math.round(copy.loanTimes * 36) / 100 }
      const categoryName = titleOf(db, copy.categoryId)!.categoryName
      return { type: 1, userId: copy.shareUserId, userName, userImage, categoryName, ...income }
    })
  const loans = db.orderLoans
    .filter(({ status }) => status === 4 || status === 13)
    .map(({ id, userId, status }): ActivityInfo => {
      const { userName, userImage } = faceOf(db, userId)
      const book = db.loanOrderItems.find(({ loanOrderId }) => loanOrderId === id)
      return { type: status === 4 ? 2 : 3, userId, userName, userImage, categoryName: book?.categoryName }
    })
  return { list: [...shares, ...loans] }
})

/** A keeper scans the reader's goods coupon and hands over what it stands for. */
get('/client/coupon/useGoodCoupon', ({ db, user: { keeps }, fields }) => {
  const coupon = db.coupons.find(({ couponId }) => couponId === fields.couponId)
  if (coupon?.usageAmountRange !== 3) refuse('商品券不存在')
  if (!keeps.length) refuse('您没有书阁的管理权限')
  if (coupon.status === 2) refuse('商品券已使用')
  if (coupon.status === 3 || timeOf(coupon.endTime) < Date.now()) refuse('商品券已过期')
  coupon.status = 2
})
