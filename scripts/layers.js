// Who may import whom in src/. The lint holds every import against this file.

/** What all features stand on, lowest first: each may import those before it. */
export const base = ['theme', 'runtime', 'phone', 'foundation', 'shell', 'sharecards', 'payment']

/**
 * Every feature, with the features whose `shared/` folder it may import. Add a name when it is needed; where that
 * would close a circle, move what both need to foundation/ or shell/ instead.
 * @type {Record<string, string[]>}
 */
export const features = {
  account: ['orders', 'organisations'],
  activities: [],
  basket: ['bookdetail', 'campaigns', 'discovery', 'loans', 'organisations', 'wallet'],
  bookdetail: ['discovery', 'organisations'],
  campaigns: [],
  clockin: [],
  discovery: ['organisations'],
  knowledge: [],
  loans: ['organisations'],
  management: ['discovery', 'loans', 'organisations', 'sharing'],
  map: ['organisations'],
  orders: ['loans', 'sharing'],
  organisations: [],
  partners: [],
  points: [],
  purchase: ['basket', 'bookdetail', 'loans', 'orders', 'organisations'],
  sharing: ['organisations'],
  study: ['orders'],
  wallet: ['sharing'],
}
