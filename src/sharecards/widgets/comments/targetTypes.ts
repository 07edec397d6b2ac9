/** What can be commented on. */
export const targetTypes = { clockIn: '1', note: '2', review: '3', excerpt: '4' } as const
