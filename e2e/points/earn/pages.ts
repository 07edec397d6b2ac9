import type { SweepLines } from '../../pages'

export default {
  'pagesmy/pages/other/integralGradeList': (db) => ({ query: { point: db.users[0]!.point } }),
} satisfies SweepLines
