import type { SweepLines } from '../../pages'

export default {
  'pagesmy/pages/setUp/memberMyVip': { as: 'U1003' },
  'pagesmy/pages/setUp/memberVipNote': { as: 'U1003' },
} satisfies SweepLines
