/*
 * Holds messages for users in `db.popMessages` until the app has shown them. Server code adds them
 * through `announce`, the app asks for the types it wants, and its confirmation deletes the
 * message. Until then each query that names the type gets the message again.
 */
import { popTypes } from '@/shell/popups/popTypes'
import { newId } from '../framework/ids'
import { records, type Db } from '../framework/records'
import { get, post, refuse } from '../framework/routes'
import { changePoints } from '../points/pointsLedger'
import type { User } from '../records/users'

declare module '../framework/records' {
  interface Db {
    popMessages: PopMessage[]
  }
}

/** A message that the app shows once. */
interface PopMessage {
  id: string
  userId: string
  /** See `popTypes`. */
  popType: string
  /** JSON */
  param: string
}

records('popMessages', () => [])

export function announce(db: Db, { userId }: Pick<User, 'userId'>, popType: number, param: object) {
  db.popMessages.push({ id: newId('PM'), userId, popType: String(popType), param: JSON.stringify(param) })
}

export function givePoints(db: Db, user: User, pointsValue: number, description: string) {
  changePoints(db, user.userId, 'earned', pointsValue, description)
  announce(db, user, popTypes.pointsWon, { description, pointsValue })
}

// `popType` is a comma-separated list that is compared as text, which is why `announce` stores the
// number as a string: "3,5" finds type "5" but not "35".
get('/client/basePopMessage/query', ({ db, user, fields: { popType } }) =>
  db.popMessages.filter(
    (message) => message.userId === user.userId && popType.split(',').includes(message.popType),
  ),
)

post('/client/basePopMessage/confirmSendMessage', ({ db, user, fields }) => {
  const place = db.popMessages.findIndex(({ id, userId }) => id === fields.id && userId === user.userId)
  // A place of -1 must not reach `splice`, which would then remove the last message in the list.
  if (place < 0) refuse('消息不存在')
  db.popMessages.splice(place, 1)
})
