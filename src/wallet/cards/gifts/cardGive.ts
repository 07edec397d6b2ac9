import type { DateText } from '@/foundation/format/dates'
import type { Code } from '@/foundation/status/orderStates'
import type { Card } from '../../shared/card'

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

export const giveStatus = { waiting: 1, received: 2, cancelled: 3 } as const

export const usualMessage = '多交天下学识友,尽读人间古今书。'
