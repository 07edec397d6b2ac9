/** Payload of a share-bean reward message; some values have several alternative field names. */
export interface BeanParam {
  /** "6": a shared book was lent; "1": a shared book was put on the shelf. */
  orderType?: string | number
  orderId?: string | number
  bookTitle?: string
  bookName?: string
  name?: string
  eventName?: string
  reward?: string | number
  beanAmount?: string | number
  amount?: string | number
}

interface BeanReward {
  title: string
  line1: string
  line2: string
  reward: string
  /** The share order whose book was put on the shelf. */
  shareId?: string
}

const firstFilled = (...values: unknown[]) =>
  String(values.find((value) => value !== undefined && value !== null && value !== '') ?? '')

function inMarks(title: string) {
  const text = title.trim()
  if (!text) return ''
  return text.startsWith('《') && text.endsWith('》') ? text : `《${text}》`
}

/** Builds the popup's texts for a reward. */
export function beanReward(param: BeanParam): BeanReward {
  const book = inMarks(firstFilled(param.bookTitle, param.bookName))
  const event = firstFilled(param.name, param.eventName)
  const reward = firstFilled(param.reward, param.amount, param.beanAmount)
  const because = (withBook: string) => (book ? withBook : event ? `${event}，` : '')
  switch (String(param.orderType ?? '')) {
    case '6':
      return {
        title: '恭喜获得享豆！',
        line1: `${because(`他人借阅${book}成功，`)}${reward}享豆已到账！`,
        line2: '',
        reward,
      }
    case '1':
      return {
        title: '图书上架成功！',
        line1: `${because(`你共享的${book}已成功上架，`)}${reward}享豆奖励已到账！`,
        line2: '图书被借阅后还可获得额外收益哦~',
        reward,
        shareId: String(param.orderId ?? ''),
      }
    default:
      return { title: '', line1: '', line2: '', reward }
  }
}
