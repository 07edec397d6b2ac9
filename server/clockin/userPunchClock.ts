import { get, paged } from '../framework/routes'

get('/client/userPunchClock/query', ({ db, user, fields }) =>
  paged(
    db.clockIns
      .filter(({ userId }) => userId === user.userId)
      .sort((one, other) => other.createTime.localeCompare(one.createTime)),
    fields,
  ),
)
