import type { SweepLines } from '../pages'

export default {
  'pages/index/login': { as: 'visitor' },
} satisfies SweepLines
