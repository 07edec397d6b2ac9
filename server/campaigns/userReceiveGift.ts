import { records } from '../framework/records'
import { get, post, refuse, type Call } from '../framework/routes'
import { daysFromNow, timeText } from '../framework/time'

declare module '../framework/records' {
  interface Db {
    giftReceipts: { userId: string; giftId: string; receiveTime: string }[]
  }
}

records('giftReceipts', () => [{ userId: 'U1002', giftId: '1', receiveTime: daysFromNow(-3.2) }])

const receiptsOf = ({ db, user, fields }: Call) =>
  db.giftReceipts.filter(({ userId, giftId }) => userId === user.userId && giftId === fields.giftId)

get('/client/userReceiveGift/query', receiptsOf)

post('/client/userReceiveGift/receiveGift', (call) => {
  const { db, user, fields } = call
  if (fields.giftId !== '1') refuse('礼品不存在')
  if (receiptsOf(call).length) refuse('您已领取过')
  db.giftReceipts.push({ userId: user.userId, giftId: fields.giftId, receiveTime: timeText() })
})
