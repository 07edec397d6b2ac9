import { isListingIn } from '@/shell/cards/studyListing'
import type { NoticeCategory, StudyNotification } from '@/study/common/studyNotification'
import { isSaleIn } from '@/study/orders/afterSaleRules'
import { newId } from '../framework/ids'
import { records } from '../framework/records'
import { get, paged, post, type Call } from '../framework/routes'

declare module '../framework/records' {
  interface Db {
    /** Newest first. */
    studyNotices: { userId: string; read: boolean; notice: StudyNotification }[]
  }
}

const orderTexts: Record<string, [title: string, content: string]> = {
  P0: ['订单待付款', '还没有付款，超时后订单将自动取消。'],
  P3: ['卖家已发货', '已经寄出，请留意物流信息。'],
  P4: ['订单待自提', '已经备好，请凭取货码到书房取货。'],
  P7: ['订单已关闭', '的订单已取消。'],
}

/** What 林间 was told of her orders and listings; the newest order notice and platform notice are unread. */
records('studyNotices', (db, random) => {
  const userId = 'U1001'
  const bought = db.studyOrders.filter(({ buyerUserId }) => buyerUserId === userId)
  bought.sort((one, other) => other.orderTime.localeCompare(one.orderTime))
  const orders = bought.flatMap(({ id, status, items, orderTime }): StudyNotification[] => {
    const [title, text] = orderTexts[status] ?? []
    const content = `「${items[0]?.productName}」${text}`
    return title
      ? [{ category: 'order', businessId: id, orderId: id, status, title, content, time: orderTime }]
      : []
  })
  const afterSales = db.studyAfterSales
    .filter((sale) => sale.buyerUserId === userId && isSaleIn(sale, 'pending') && !sale.sellerResult)
    .map(({ id, orderId, createTime }) => ({
      category: 'afterSale',
      businessId: id,
      orderId,
      title: '售后申请已提交',
      content: '请等待卖家处理。',
      time: createTime,
    }))
  const takenDown = db.studyListings
    .filter((listing) => listing.sellerUserId === userId && isListingIn(listing, 'platformOff'))
    .map(({ id, title, platformOffReason, platformOffTime }) => ({
      category: 'platform',
      targetType: 'listing',
      businessId: id,
      title: '商品已被平台下架',
      content: `「${title}」${platformOffReason}`,
      time: platformOffTime,
    }))
  return [...orders, ...afterSales, ...takenDown].map((notice) => ({
    userId,
    read: notice !== orders[0] && notice !== takenDown[0],
    notice: { id: newId('TZ', random), ...notice },
  }))
})

const noticesOf = ({ db, user }: Call, category: string) =>
  db.studyNotices.filter(({ userId, notice }) => userId === user.userId && notice.category === category)

get('/client/personalBookstore/notifications', (call) =>
  paged(
    noticesOf(call, call.fields.category).map(({ notice }) => notice),
    call.fields,
  ),
)

get('/client/personalBookstore/notifications/unread', (call) => {
  const count = (category: NoticeCategory) => noticesOf(call, category).filter(({ read }) => !read).length
  return { order: count('order'), afterSale: count('afterSale'), platform: count('platform') }
})

post('/client/personalBookstore/notifications/read', (call) => {
  for (const row of noticesOf(call, call.fields.category)) row.read = true
})
