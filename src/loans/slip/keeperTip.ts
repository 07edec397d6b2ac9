import { isOnLoan, loanStatus, type OrderLoan } from '../shared/orderLoan'
import { takeNotice } from '../shared/takeInstruction'

/** What a reader should know before the next step; how the pavilion confirms: 1 not at all, 2 by a scan, 3 by eye. */
export function keeperTip(order: OrderLoan, orderFetchType: number, returnOrderFetchType: number) {
  const status = Number(order.status)
  if (status === loanStatus.toTake) return takeNotice(orderFetchType)
  if (isOnLoan(order) && returnOrderFetchType !== 1)
    return `到达书阁提交还书时，请主动告知书阁管理员，并让管理员${returnOrderFetchType === 2 ? '扫码' : ''}确认您的还书信息`
  if (status === loanStatus.brought)
    return '书阁预计将在3～5个工作日内核验您归还的图书，请耐心等待～\n对核验进度或押金退还有疑问，请点击下方按钮联系书阁处理。'
  return ''
}
