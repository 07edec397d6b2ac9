import type { SweepLines } from '../../pages'

const as = 'U1011'

export default {
  'pagesmy/pages/deposit/depositIndex': { as },
  'pagesmy/pages/deposit/depositDetails': { as },
  'pagesmy/pages/deposit/payDeposit': { as },
  'pagesmy/pages/deposit/returnDeposit': { as },
  'pagesmy/pages/deposit/returnDepositlist': { as },
  'pagesmy/pages/deposit/returnSuccess': { query: { zoncount: 70 } },
  'pagesmy/pages/deposit/dealDetails': ({ depositRecords }) => ({
    as,
    query: { id: depositRecords.find(({ financeType }) => financeType === 3)!.id, distinguish: 1 },
  }),
} satisfies SweepLines
