import type { LedgerRow } from '../../../server/wallet/ledger'
import type { SweepLines } from '../../pages'

const entryOf = (ledger: LedgerRow[], wanted: LedgerRow['move']) => ({
  query: { id: ledger.find(({ ownerId, move }) => ownerId === 'U1001' && move === wanted)!.id },
})

export default {
  'pagesmy/pages/balance/shareBorrowing': ({ ledger }) => ({
    as: 'U1002',
    query: { id: ledger.find(({ ownerId, kind }) => ownerId === 'U1002' && kind === 'pavilionProfit')!.id },
  }),
  'pagesmy/pages/balance/transactionRecharge': ({ ledger }) => entryOf(ledger, 'recharge'),
  'pagesmy/pages/balance/compensationIncome': ({ ledger }) => entryOf(ledger, 'refund'),
  'pagesmy/pages/other/checkdealDetails': {
    query: {
      item: JSON.stringify({
        id: '1',
        orderId: '2403051200',
        date: '2024-03-05 08:07:09',
        orderType: 1,
        type: 2,
        amount: 4,
      }),
    },
  },
} satisfies SweepLines
