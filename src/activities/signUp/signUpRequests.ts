import type { Amount } from '@/foundation/money'
import { getData, postJson, type Rows } from '@/foundation/request'
import { rowsOf } from '@/foundation/request/rowsOf'
import { confirmBy, isRegistrationIn, type ActivityRegistration } from '../shared/activityRegistration'

/** The registration that counts: the first that isn't cancelled, unless its promoted place has lapsed. */
export function currentOf(registrations: ActivityRegistration[], now = Date.now()) {
  const own = registrations.find((row) => !isRegistrationIn(row, 'cancelled'))
  const lapsed = own && isRegistrationIn(own, 'promoted') && confirmBy(own) <= now
  return lapsed ? undefined : own
}

/** The user's registrations for an activity; nothing when they can't be read. */
export async function ownRegistrations(activityId: string) {
  const path = '/client/activityRegistration/queryByLoginUser'
  return rowsOf(await getData<Rows<ActivityRegistration>>(path, { activityId, type: 1 }))
}

export const previewFee = (fields: object) =>
  postJson<{ buyActualFee?: Amount }>('/client/orderWarehouseActivity/addFeeCalculate', fields)
