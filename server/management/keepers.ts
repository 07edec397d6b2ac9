import type { Db } from '../framework/records'
import { refuse } from '../framework/routes'
import { pavilionOf } from '../records/pavilions'
import type { User } from '../records/users'

export const isKeeperOf = ({ keeps }: User, warehouseCode: string) =>
  keeps.includes('-1') || keeps.includes(warehouseCode)

/** The pavilion that a keeper wants to work on; refuses everybody who doesn't keep it. */
export function keeperOf(db: Db, user: User, warehouseCode: string) {
  const pavilion = pavilionOf(db, warehouseCode)
  if (!pavilion || !isKeeperOf(user, warehouseCode)) refuse('您没有该书阁的管理权限')
  return pavilion
}

/** For actions that belong to no one pavilion: refuses everybody who keeps none. */
export function needKeeper({ keeps }: User) {
  if (!keeps.length) refuse('您没有书阁的管理权限')
}
