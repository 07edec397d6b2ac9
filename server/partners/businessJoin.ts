/*
 * Keeps requests for a call back and the route that stores one for the calling user; name and
 * phone must be filled in, the description may be missing.
 */
import { records } from '../framework/records'
import { post, refuse } from '../framework/routes'

declare module '../framework/records' {
  interface Db {
    /** Requests for a call back. */
    businessJoins: { userId: string; name: string; phone: string; joinDescribe: string }[]
  }
}

records('businessJoins', () => [])

post('/client/businessJoin/addByUser', ({ db, user, fields: { name, phone, joinDescribe } }) => {
  if (!name || !phone) refuse('请填写联系方式')
  db.businessJoins.push({ userId: user.userId, name, phone, joinDescribe })
})
