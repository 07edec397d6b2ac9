import { get } from '../framework/routes'

/** The coupons that a campaign hands out. */
get('/client/CouponInfo/query', ({ db, fields }) =>
  db.activityPlans.some(({ id, url }) => id === fields.activityId && url === 'new_user_activity')
    ? [{ name: '新人阅读券', limitSmall: 10 }]
    : [],
)
