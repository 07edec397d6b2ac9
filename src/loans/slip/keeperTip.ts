import { isOnLoan, loanStatus, type OrderLoan } from '../shared/orderLoan'
import { takeNotice } from '../shared/takeInstruction'

/** The tip above the footer. The pavilion's checks: 1 none, 2 the keeper scans a code, 3 the keeper looks. */
export function keeperTip(order: OrderLoan, orderFetchType: number, returnOrderFetchType: number) {
  const status = Number(order.status)
  if (status === loanStatus.toTake) return takeNotice(orderFetchType)
  if (isOnLoan(order) && returnOrderFetchType !== 1)
    return returnOrderFetchType === 2
      ? '到达书阁提交还书时，请主动告知书阁管理员，并让管理员扫码确认您的还书信息'
      : '到达书阁提交还书时，请主动告知书阁管理员，并让管理员确认您的还书信息'
  if (status === loanStatus.brought)
    return '书阁预计将在3～5个工作日内核验您归还的图书，请耐心等待～\n对核验进度或押金退还有疑问，请点击下方按钮联系书阁处理。'
  return ''
}
