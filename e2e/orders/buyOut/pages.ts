import type { SweepLines } from '../../pages'

export default {
  'pagesmy/pages/other/buyBooks': ({ orderLoans, loanOrderItems, copies }) => {
    const { id } = orderLoans[0]!
    const lent = loanOrderItems.filter(({ loanOrderId }) => loanOrderId === id)
    for (const { bookItemId } of lent) copies.find((copy) => copy.id === bookItemId)!.secondHandBookType = 1
    return { query: { orderId: id } }
  },
} satisfies SweepLines
