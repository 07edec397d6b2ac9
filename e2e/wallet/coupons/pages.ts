import type { SweepLines } from '../../pages'

export default {
  'pagesmy/pages/other/cardVoucherPay': { query: { type: 2 } },
  'pagesmy/pages/other/cardVoucherMa': { query: { couponId: 'YH1', limitSmall: '10.00', status: 1 } },
} satisfies SweepLines
