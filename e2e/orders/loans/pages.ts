import type { SweepLines } from '../../pages'

export default {
  // 阿远 has a loan in every state.
  'pagesmy/pages/other/borrowedList': { as: '13800000012' },
} satisfies SweepLines
