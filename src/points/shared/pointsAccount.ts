import { numadd, orZero, type Amount } from '@/foundation/money'
import { getData, success } from '@/foundation/request'

interface PointsAccount {
  points?: Amount
  /** Carried over; it lapses at the end of this year. */
  pointsLastYear?: Amount
}

export const pointsOf = (account?: PointsAccount | null) =>
  Number(numadd(orZero(account?.points), orZero(account?.pointsLastYear)))

export const queryPointsAccount = () => getData<PointsAccount>('/client/user/task/detail')

/** The user's points; nothing when they could not be read. */
export async function fetchPointsBalance() {
  const reply = await queryPointsAccount()
  return success(reply) && reply.data ? pointsOf(reply.data) : undefined
}
