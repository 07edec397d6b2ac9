/** The texts of a `page-modal`. */
export interface Reminder {
  title: string
  text: string
  text2?: string
  cancelText: string
  confirmText: string
}

/** A share order whose books have been checked. */
export interface VerifiedShare {
  id: string
  ownerId: string | number
  status: string | number
}

const loanTexts: Record<string, string> = {
  10: '您有待赔偿的借阅单,请及时处理!',
  17: '您有待补缴的借阅单,请及时处理!',
  18: '您有待补缴的借阅单,请及时处理!',
}

/** The reminder for overdue loan orders; the first order decides the text. */
export function loanReminder(orders?: { status?: string | number | null }[] | null): Reminder | undefined {
  const first = orders?.[0]
  if (!first) return undefined
  const text = loanTexts[first.status ?? ''] ?? ''
  return { title: '待处理订单提醒', text, cancelText: '关闭', confirmText: '去处理' }
}

/** Its books are offered for loan now. */
const isShared = ({ status }: VerifiedShare) => String(status) === '9'

/** Only the user's own share orders that are now offered for loan. */
export const ownVerified = (shares: (VerifiedShare | null)[] | null | undefined, userId: string | number) =>
  (shares ?? []).filter(
    (share): share is VerifiedShare =>
      !!share?.id && String(share.ownerId) === String(userId) && isShared(share),
  )

export const verifiedReminder: Reminder = {
  title: '共享单核验完成',
  text: '您的共享单已核验完成',
  text2: '请前往查看核验结果',
  cancelText: '关闭',
  confirmText: '查看核验结果',
}
