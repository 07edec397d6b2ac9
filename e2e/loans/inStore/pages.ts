import type { SweepLines } from '../../pages'

export default {
  'pageshome/pages/findBorrowing': ({ orderStoreLoans: [loan] }) => ({
    query: { orderId: loan!.id, itemId: loan!.bookItemId },
  }),
} satisfies SweepLines
