/*
 * Lists the user's points history, filtered and newest first. The flows are stored oldest first,
 * so reversing them before the stable sort puts the later of two equal times on top.
 */
import { within } from '../framework/filters'
import { get, paged } from '../framework/routes'

get('/client/user/points/query', ({ db, user, fields }) =>
  paged(
    db.pointsFlows
      .filter(
        ({ userId, pointsType, pointsValue, createTime }) =>
          userId === user.userId &&
          (!fields.pointsType || pointsType === fields.pointsType) &&
          within(pointsValue, fields.minPointsValue, fields.maxPointsValue) &&
          createTime >= fields.startTime &&
          (!fields.endTime || createTime <= fields.endTime),
      )
      .reverse()
      .sort((one, other) => other.createTime.localeCompare(one.createTime)),
    fields,
  ),
)
