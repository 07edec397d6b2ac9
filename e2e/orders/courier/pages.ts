import type { SweepLines } from '../../pages'

export default {
  'pagesmy/pages/other/returnBooks': ({ orderLoans, loanOrderItems }) => {
    const loan = orderLoans.findLast(({ status, collectType }) => status === 4 && collectType === 2)!
    const bookList = loanOrderItems.filter(({ loanOrderId }) => loanOrderId === loan.id)
    return {
      as: '13800000012',
      query: { id: loan.id, addressId: loan.addressId, addressCodes: '37' },
      storage: { returnBookList: { ...loan, bookList } },
    }
  },
  'pagesmy/pages/other/returnBookResualt': { query: { tradeNo: 0, typeIndex: 2 } },
} satisfies SweepLines
