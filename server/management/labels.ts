// What the labelling of a share needs: its copies, the report that they are labelled, and the keeper's notices.
import { records } from '../framework/records'
import { get, post, refuse, type Call } from '../framework/routes'
import { copiesOfShare } from '../records/shares'
import { titleOf } from '../records/titles'
import { label } from '../sharing/shareSteps'
import { keptShare } from './bookShareCheck'
import { needKeeper } from './keepers'

declare module '../framework/records' {
  interface Db {
    /** Notices that a user doesn't want to see again. */
    remindFlags: { userId: string; remindCode: string }[]
  }
}

records('remindFlags', () => [])

const keptShares = (call: Call, ids: string) => ids.split(',').map((id) => keptShare(call, id))

get('/client/applet/bookItem/queryBookWithOutPage', (call) =>
  keptShares(call, call.fields.shareIds)
    .flatMap((share) => copiesOfShare(call.db, share))
    .map((copy) => {
      const { categoryName, author, smallImgId } = titleOf(call.db, copy.categoryId)!
      return { ...copy, categoryName, author, smallImgId }
    }),
)

post('/client/applet/bookShare/finishPrint', (call) => keptShares(call, call.fields.shareId).forEach(label))

get('/client/applet/userRemindFunction/query', ({ db, user, fields }) => {
  needKeeper(user)
  return db.remindFlags
    .filter(({ userId, remindCode }) => userId === user.userId && remindCode === fields.remindCode)
    .map(({ remindCode }) => ({ remindCode }))
})

post('/client/applet/userRemindFunction/add', ({ db, user, fields }) => {
  needKeeper(user)
  db.remindFlags.push({ userId: user.userId, remindCode: fields.remindCode || refuse('参数格式不正确') })
})
