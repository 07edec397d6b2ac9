// Who may import whom in src/. The lint holds every import against this file.

/** What all features stand on, lowest first: each may import those before it. */
export const base = ['theme', 'runtime', 'phone', 'foundation', 'shell', 'sharecards', 'payment']

/**
 * Every feature, with the features whose `shared/` folder it may import. Add a name when it is needed; where that
 * would close a circle, move what both need to foundation/ or shell/ instead.
 * @type {Record<string, string[]>}
 */
export const features = {
  account: ['campaigns', 'knowledge', 'orders', 'organisations', 'points'],
  activities: ['campaigns'],
  basket: ['bookdetail', 'campaigns', 'loans', 'orders', 'organisations', 'points', 'wallet'],
  bookdetail: ['campaigns', 'organisations'],
  campaigns: [],
  clockin: ['campaigns', 'knowledge'],
  discovery: ['campaigns', 'organisations'],
  knowledge: ['campaigns'],
  loans: ['campaigns', 'organisations'],
  management: ['campaigns', 'loans', 'organisations', 'sharing'],
  map: ['organisations'],
  orders: ['campaigns', 'loans', 'partners', 'points', 'sharing'],
  organisations: ['campaigns'],
  partners: ['campaigns', 'organisations'],
  points: ['campaigns'],
  purchase: ['basket', 'bookdetail', 'campaigns', 'loans', 'orders', 'organisations'],
  sharing: ['campaigns', 'organisations', 'points'],
  study: ['campaigns', 'orders'],
  wallet: ['campaigns', 'sharing'],
}
