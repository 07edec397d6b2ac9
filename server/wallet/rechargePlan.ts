import { get } from '../framework/routes'

export const rechargePlans = [
  [10, 0],
  [30, 0],
  [50, 5],
  [100, 20],
  [200, 45],
  [500, 120],
].map(([amount, present]) => ({ id: `CZ${amount}`, amount: amount!, present: present! }))

get('/client/rechargePlan/itemsQuery', () => rechargePlans)
