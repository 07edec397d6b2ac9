import type { SweepLines } from '../pages'

export default {
  'pagesmy/pages/other/bookstoreMap': { storage: { cityName: { id: '370102', name: '历下区' } } },
} satisfies SweepLines
