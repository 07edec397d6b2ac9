import type { SweepLines } from '../pages'

export default {
  'pageshome/pages/other/loanSlipDetails': ({ orderLoans }) => ({ query: { id: orderLoans[0]!.id } }),
  'pageshome/pages/other/takeTheBook': ({ orderLoans }) => {
    const { id, warehouseCode } = orderLoans.find(({ status }) => status === 20)!
    return { query: { type: 'borrow', id, warehouseCode } }
  },
  'pagesmy/pages/deposit/returnBookzison': ({ orderLoans }) => ({
    query: { from: 'jieyue', id: orderLoans.find(({ status }) => status === 4)!.id },
  }),
} satisfies SweepLines
