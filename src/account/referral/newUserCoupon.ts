import type { Amount } from '@/foundation/money'
import { getData } from '@/foundation/request'
import { rowsOf } from '@/foundation/request/rowsOf'

/** What an invited friend gets at the first login. */
export interface NewUserCoupon {
  /** Its face value in yuan. */
  limitSmall?: Amount
  name?: string | null
}

/** Undefined when no campaign gives one, or when it could not be read. */
export async function queryNewUserCoupon(): Promise<NewUserCoupon | undefined> {
  const campaigns = getData<{ id?: string }[]>('/client/activityPlan/queryWithOutPage', {
    url: 'new_user_activity',
  })
  const activityId = rowsOf(await campaigns)?.[0]?.id
  if (!activityId) return
  return rowsOf(
    await getData<NewUserCoupon[]>('/client/CouponInfo/query', { activityId, pageFlag: false }),
  )?.[0]
}
