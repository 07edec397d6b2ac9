import type { SweepLines } from '../../pages'

export default {
  'pageshome/pages/other/encounterProblem': { query: { type: 'borrow', id: '1' } },
} satisfies SweepLines
