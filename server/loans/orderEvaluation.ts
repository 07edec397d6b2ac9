import { tags, type Evaluation, type NewEvaluation } from '@/loans/rating/orderEvaluation'
import { isLoanIn } from '@/loans/shared/loanStatus'
import { isSecondIn } from '@/orders/shared/secondStatus'
import { newId } from '../framework/ids'
import { records, type Db } from '../framework/records'
import { get, ownOrder, paged, post, refuse } from '../framework/routes'
import { daysFromNow, timeText } from '../framework/time'
import { pavilionOf } from '../records/pavilions'

declare module '../framework/records' {
  interface Db {
    /** Newest first. */
    orderEvaluations: OrderEvaluation[]
  }
}

interface OrderEvaluation extends Evaluation {
  id: string
  userId: string
  warehouseCode: string
  createTime: string
}

const remarks = [
  '书架整理得很清楚，照着书号两分钟就找到了。',
  '下班顺路取书很方便，管理员还推荐了一本同作者的书。',
  '周末带孩子来坐了一下午，靠窗的位置光线很好。',
  '书的品相比想象中好。要是晚上能再开得久一点就更好了。',
  '第一次用，还书拍张照就行，很省心。',
  '人多的时候要等一会儿，其他都不错。',
]

/** The first pavilions have ratings, the very first more than a page of them. */
records('orderEvaluations', (db, random) =>
  db.pavilions.slice(0, 7).flatMap(({ warehouseCode }, place) => {
    const ratings = Array.from({ length: place ? random.int(2, 5) : 14 }, (_, index) => ({
      id: newId('PJ', random),
      userId: db.users[1 + ((place + index) % 10)]!.userId,
      warehouseCode,
      envScore: random.int(4, 5),
      serviceScore: random.int(3, 5),
      otherTag: tags.slice(index % 6, (index % 6) + ((index + 2) % 3)).join('、'),
      content: remarks[(place + index) % remarks.length]!,
      imageUrls: index % 3 ? '' : `pavilion-${warehouseCode}-1,pavilion-${warehouseCode}-2`,
      videoUrls: '',
      coverImageId: '',
      isAnonymous: index % 4 === 1 ? 1 : 0,
      createTime: daysFromNow(-1.3 - index * 6.1),
    }))
    rescore(db, warehouseCode, ratings)
    return ratings
  }),
)

function rescore(db: Db, warehouseCode: string, ratings: OrderEvaluation[]) {
  const stars = ratings.reduce((all, { envScore, serviceScore }) => all + envScore + serviceScore, 0)
  pavilionOf(db, warehouseCode)!.orderEvaluationScore = Math.round((stars / ratings.length) * 5) / 10
}

const ratingsOf = (db: Db, code: string) =>
  db.orderEvaluations.filter(({ warehouseCode }) => warehouseCode === code)

get('/client/orderEvaluation/query', ({ db, fields }) => {
  const rows = ratingsOf(db, fields.warehouseCode).map(({ userId, warehouseCode: _code, ...rating }) => {
    const { userName, userImage } = db.users.find((user) => user.userId === userId) ?? {}
    return { ...rating, userName, userImage }
  })
  return paged(rows, fields)
})

get(
  '/client/orderEvaluation/queryEvaluationByWarehouseCode',
  ({ db, fields }) => pavilionOf(db, fields.warehouseCode)?.orderEvaluationScore ?? 0,
)

/** Once for each finished order. */
post<NewEvaluation>('/client/orderEvaluation/add', (call) => {
  const { db, user, body } = call
  const { orderId: _orderId, orderType, ...rating } = body
  const isLoan = orderType === 1
  const order = isLoan ? ownOrder(db.orderLoans, call) : ownOrder(db.orderSeconds, call)
  const isDone = isLoan ? isLoanIn(order, 'done') : isSecondIn(order, 'done')
  if (!isDone) refuse('订单完成后才能评价')
  if (order.evaluateId) refuse('该订单已评价')
  if (!pavilionOf(db, rating.warehouseCode)) refuse('书阁不存在')
  if (![rating.envScore, rating.serviceScore].every((score) => score >= 1 && score <= 5)) refuse('请先评分')
  order.evaluateId = newId('PJ')
  db.orderEvaluations.unshift({
    ...rating,
    id: order.evaluateId,
    userId: user.userId,
    createTime: timeText(),
  })
  rescore(db, rating.warehouseCode, ratingsOf(db, rating.warehouseCode))
})
