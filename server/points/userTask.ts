import { get } from '../framework/routes'

get('/client/user/task/detail', ({ user }) => ({ points: user.point, pointsLastYear: 0 }))
