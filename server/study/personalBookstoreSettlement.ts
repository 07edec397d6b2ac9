import { records } from '../framework/records'
import { get } from '../framework/routes'

declare module '../framework/records' {
  interface Db {
    /** What the owners of studies have earned and not yet received, in yuan. */
    pendingIncomes: Record<string, number>
  }
}

records('pendingIncomes', () => ({ U1002: 46.8 }))

get('/client/personalBookstore/settlement/summary', ({ db, user }) => ({
  pendingAmount: db.pendingIncomes[user.userId] ?? 0,
}))
