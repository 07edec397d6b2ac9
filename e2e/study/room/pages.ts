import type { SweepLines } from '../../pages'

export default {
  'pagesstudy/pages/roomStatus': { as: 'U1010' },
  'pagesstudy/pages/rules': { as: 'visitor', query: { type: 'trade' } },
} satisfies SweepLines
