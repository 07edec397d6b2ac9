import type { SweepLines } from '../../pages'

export default {
  'pagesmy/pages/other/paySuccess': { query: { payStatus: 1 } },
  'pagesmy/pages/other/paySuccessAddtime': { query: { payStatus: 1, isOverduce: 1 } },
} satisfies SweepLines
