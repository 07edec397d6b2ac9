import { momentOf } from '@/foundation/format/dates'
import { longToast } from '@/foundation/longToast'
import { getData, isAnswered, isLost, success, type Reply, type Rows } from '@/foundation/request'
import { rowsIn } from '@/foundation/request/rowsOf'
import type { Card } from '../shared/card'
import { cardFilter, readcardlist } from './cardFilters'

/** The phone's clock and the server's may differ by this much. */
const clockTolerance = 60_000

/** Whether the wallet holds an unused card whose validity has begun since then. */
async function hasCardSince(moment: number) {
  const { status } = readcardlist[cardFilter.unused]!
  const { data } = await getData<Rows<Card>>(
    '/client/card/query',
    { status, pageNum: 1, pageSize: 10 },
    'wutip',
  )
  return rowsIn(data).some(({ createTime }) => momentOf(createTime) > moment - clockTolerance)
}

/**
 * Brings a card into the wallet, and resolves as `send` does. After a lost answer the server refuses a card that has
 * arrived as if its code were wrong or somebody else had it, so the wallet is looked into before the next try. Where
 * that can't tell, a refusal is not passed on, and nothing is resolved with.
 */
export function useNewCard() {
  /** When a code was sent whose answer was lost. */
  const lost = new Map<string, number>()

  return async (code: string, send: () => Promise<Reply>): Promise<Reply | undefined> => {
    const sentAt = lost.get(code)
    if (sentAt && (await hasCardSince(sentAt))) return { resultCode: '000000' }
    const reply = await send()
    if (isLost(reply)) lost.set(code, sentAt ?? Date.now())
    if (!sentAt || !isAnswered(reply) || success(reply)) return reply
    longToast('这张卡可能已经到账，请在卡券中查看')
  }
}
