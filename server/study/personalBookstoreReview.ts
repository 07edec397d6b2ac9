import { isStudyOrderIn, studyStatus } from '@/orders/shared/studyOrder'
import type { NewStudyReview, RatingSummary, StudyReview } from '@/study/market/ratings/studyReview'
import { newId } from '../framework/ids'
import { records } from '../framework/records'
import { get, paged, post, refuse, type Call } from '../framework/routes'
import { daysFromNow, timeText } from '../framework/time'
import { onSaleIn, ownStudy, studyById } from './studies'

declare module '../framework/records' {
  interface Db {
    /** Newest first. */
    studyReviews: { bookstoreId: string; review: StudyReview }[]
  }
}

const opinions = [
  ['描述相符,保存良好', '书比照片上还新，包得很仔细，第二天就到了。', '谢谢喜欢，祝阅读愉快！'],
  ['沟通顺畅,回复及时', '问了好几个问题都耐心回答，下次还来。', ''],
  ['自提方便', '下班顺路就取了，和描述的一样。', ''],
  ['', '', ''],
] as const

/** As many as each study counts, with scores that add up to its average. */
records('studyReviews', (db, random) =>
  db.personalBookstores.flatMap((study) => {
    const buyers = db.users.filter(({ userId }) => userId !== study.ownerUserId)
    const goods = onSaleIn(db, study)
    const pointsOf = (count: number) => Math.round(study.ratingScore * count)
    return Array.from({ length: study.ratingCount }, (_, place) => {
      const [reviewTags, content, sellerReply] = opinions[place % opinions.length]!
      const { userName, userImage } = buyers[place % buyers.length]!
      const listing = goods[place % goods.length]
      const review = {
        id: newId('SP', random),
        buyerName: userName,
        buyerImage: userImage,
        overallScore: pointsOf(place + 1) - pointsOf(place),
        reviewTags,
        content,
        imageIds: (!place && listing?.productImages) || '[]',
        createTime: daysFromNow(-3 - place * 6),
        sellerReply,
        productName: listing?.title,
      }
      return { bookstoreId: study.id, review }
    })
  }),
)

/** Ratings are for those who are logged in. */
function rated({ db, user: _user, fields }: Call) {
  const study = studyById(db, fields.bookstoreId) ?? refuse('书房不存在')
  const reviews = db.studyReviews.filter((row) => row.bookstoreId === study.id).map(({ review }) => review)
  return { study, reviews }
}

get('/client/personalBookstore/review/summary', (call): RatingSummary => {
  const { study, reviews } = rated(call)
  const distribution: Record<number, number> = {}
  for (const { overallScore } of reviews) {
    const stars = Math.round(Number(overallScore) / 2)
    distribution[stars] = (distribution[stars] ?? 0) + 1
  }
  const { bookstoreName, ratingScore, ratingCount } = study
  return { bookstoreName, ratingScore, ratingCount, distribution }
})

get('/client/personalBookstore/review/list', (call) => {
  const page = paged(rated(call).reviews, call.fields)
  return Array.isArray(page) ? page : { list: page.list, pages: Math.ceil(page.total / page.pageSize) }
})

post<NewStudyReview>('/client/personalBookstore/review/add', ({ db, user, body }) => {
  const order =
    db.studyOrders.find(({ id, buyerUserId }) => id === body.orderId && buyerUserId === user.userId) ??
    refuse('订单不存在')
  if (!isStudyOrderIn(order, 'received'))
    refuse(isStudyOrderIn(order, 'reviewed') ? '该订单已评价' : '订单完成后才能评价')
  const { productMatchScore, tradeExperienceScore, reviewTags, content, imageIds, anonymous } = body
  if (![productMatchScore, tradeExperienceScore].every((score) => [1, 2, 3, 4, 5].includes(score)))
    refuse('评分需为1到5星')

  const review = {
    id: newId('SP'),
    buyerName: anonymous ? '匿名书友' : user.userName,
    buyerImage: anonymous ? '' : user.userImage,
    overallScore: productMatchScore + tradeExperienceScore,
    reviewTags,
    content,
    imageIds,
    createTime: timeText(),
    sellerReply: '',
    productName: order.items.map(({ productName }) => productName).join('、'),
  }
  db.studyReviews.unshift({ bookstoreId: order.bookstoreId, review })
  Object.assign(order, { status: studyStatus.reviewed, evaluateId: review.id })
  const study = studyById(db, order.bookstoreId)!
  const points = study.ratingScore * study.ratingCount + review.overallScore
  study.ratingCount++
  study.ratingScore = Math.round((points / study.ratingCount) * 100) / 100
})

post('/client/personalBookstore/review/reply', (call) => {
  const { reviewId, reply } = call.fields
  const { id } = ownStudy(call)
  const { review } =
    call.db.studyReviews.find((row) => row.review.id === reviewId && row.bookstoreId === id) ??
    refuse('评价不存在')
  if (review.sellerReply) refuse('该评价已回复')
  if (!reply.trim() || reply.length > 200) refuse('回复内容需为1到200字')
  review.sellerReply = reply
})
