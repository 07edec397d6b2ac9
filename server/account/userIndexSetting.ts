import type { UserIndexSetting } from '@/foundation/records/userIndexSetting'
import { records, type Db } from '../framework/records'
import { get, post, refuse } from '../framework/routes'
import type { User } from '../records/users'

type Switches = Omit<UserIndexSetting, 'introduction' | 'backgroundImage'>

declare module '../framework/records' {
  interface Db {
    /** By user id; a user who never changed them shows everything. */
    displaySwitches: Record<string, Switches>
  }
}

const shown = '1'
const hidden = '2'

const allShown: Switches = {
  showSharedContent: shown,
  showDonations: shown,
  showBorrowings: shown,
  showNotes: shown,
  showBookLists: shown,
  showBookReviews: shown,
}

records('displaySwitches', () => ({
  U1006: { ...allShown, showSharedContent: hidden, showBorrowings: hidden },
}))

const indexSettingOf = (db: Db, user: User): UserIndexSetting => ({
  introduction: user.introduction,
  backgroundImage: user.backgroundImage,
  ...(db.displaySwitches[user.userId] ?? allShown),
})

get('/client/userIndexSetting/detail', ({ db, fields }) =>
  indexSettingOf(db, db.users.find(({ userId }) => userId === fields.id) ?? refuse('用户不存在')),
)

post('/client/userIndexSetting/update', ({ db, user, fields }) => {
  if (fields.introduction.length > 100) refuse('介绍语不能超过100个字')
  user.introduction = fields.introduction
  user.backgroundImage = fields.backgroundImage
  const switches = Object.keys(allShown).map((name) => [name, fields[name] === shown ? shown : hidden])
  db.displaySwitches[user.userId] = Object.fromEntries(switches) as Switches
})
