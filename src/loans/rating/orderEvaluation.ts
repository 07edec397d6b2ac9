import type { Sparse } from '@/foundation/records/sparse'
import type { Code } from '@/foundation/status/orderStates'

/** What a reader says of a pavilion after an order. */
export interface Evaluation {
  /** 1 to 5 */
  envScore: number
  serviceScore: number
  /** Joined by "、". */
  otherTag: string
  content: string
  /** Image ids, joined by commas. */
  imageUrls: string
  /** The id of one video, and of its cover. */
  videoUrls: string
  coverImageId: string
  /** 1 anonymous, 0 not */
  isAnonymous: Code
}

export interface NewEvaluation extends Evaluation {
  orderId: string
  warehouseCode: string
  /** 1 a loan, 2 a purchase of used copies */
  orderType: 1 | 2
}

/** As the list of a pavilion's ratings has it. */
export type OrderEvaluation = { id: string } & Sparse<
  Evaluation & { userName: string; userImage: string; createTime: string }
>

export const scoreTexts = ['非常不满意', '不满意', '一般', '比较满意', '非常满意']
export const tags = [
  '环境优雅',
  '服务热情',
  '书籍丰富',
  '安静舒适',
  '位置便利',
  '性价比高',
  '分类清晰',
  '及时响应',
]

/** The average of both scores in whole stars, one at least. */
export const starsOf = ({ envScore, serviceScore }: OrderEvaluation) =>
  Math.min(5, Math.max(1, Math.floor((Number(envScore) + Number(serviceScore)) / 2) || 1))

/** The tags in quotation marks, then the text. */
export function wordsOf({ otherTag, content }: OrderEvaluation) {
  const quoted = otherTag ? `“${otherTag.split('、').join('”“')}”， ` : ''
  return quoted + (content || '该用户没有填写内容')
}
