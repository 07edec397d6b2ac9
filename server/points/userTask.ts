/*
 * Tells the user's points with last year's kept apart, not summed.
 */
import { get } from '../framework/routes'
import { pointsAccountOf } from './pointsLedger'

get('/client/user/task/detail', ({ db, user }) => {
  const { points, pointsLastYear } = pointsAccountOf(db, user.userId)
  return { points, pointsLastYear }
})
