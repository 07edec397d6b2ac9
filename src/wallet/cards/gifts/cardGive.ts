import type { DateText } from '@/foundation/format/dates'
import { getData, type Rows } from '@/foundation/request'
import { rowsOf } from '@/foundation/request/rowsOf'
import type { Code } from '@/foundation/status/orderStates'
import type { Card } from '../../shared/card'

export * from './giveStatus'

/** The gift of one reading card. */
export interface CardGive extends Pick<Card, 'seriesName' | 'parValue' | 'endTime' | 'imageId'> {
  id: string
  cardId?: string | null
  /** See `giveStatus`. */
  status?: Code
  /** The giver's message, name and picture. */
  remark?: string | null
  userName?: string | null
  userImageId?: string | null
  receiveUserId?: string | null
  receiveUserName?: string | null
  receiveUserImageId?: string | null
  receiveUserShareBookNo?: string | null
  receiveDate?: DateText
}

export const readGift = async (id?: string) =>
  (await getData<CardGive>('/client/cardGive/detail', { id })).data ?? undefined

/** The gifts of one card; nothing when they can't be read. */
export async function giftsOf(cardId?: Card['id']) {
  const fields = { cardId, pageNum: 1, pageSize: 10 }
  const gifts = rowsOf(await getData<Rows<CardGive>>('/client/cardGive/query', fields))
  return gifts?.filter((gift) => String(gift.cardId) === String(cardId))
}

export const usualMessage = '多交天下学识友,尽读人间古今书。'
