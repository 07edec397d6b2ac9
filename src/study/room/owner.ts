import type { Sparse } from '@/foundation/records/sparse'
import type { LoginRecord } from '@/foundation/records/user'
import { post, success } from '@/foundation/request'
import { getStorage, setStorage } from '@/phone/storage'
import { showActionSheet } from '@/runtime/overlays'
import type { StudyState } from '../shared/personalBookstore'

type StoredUser = LoginRecord &
  Sparse<Record<'userName' | 'phone' | 'personalStudyName' | 'roomName', string>>

export const storedUser = (): StoredUser => getStorage('userMessage') ?? {}

export const ownerName = ({ userName, nickName } = storedUser()) => userName || nickName || '书友'

/** What shares call a study whose own name isn't known. */
export const defaultRoomName = ({ userName } = storedUser()) => `${userName || '我'}的个人书房`

export const studyStates: Record<StudyState, { name: string; badge: string }> = {
  active: { name: '营业中', badge: 'badge-success' },
  resting: { name: '休息中', badge: 'badge-gold' },
  restricted: { name: '已限制', badge: 'badge-danger' },
  closed: { name: '已关闭', badge: 'badge-soft' },
}

/** 1 open, 2 resting; 0 when the sheet was dismissed. */
export const chooseBusinessStatus = async () => (await showActionSheet(['营业中', '休息中'])) + 1

export async function postBusinessStatus(status: number) {
  const reply = await post('/client/personalBookstore/businessStatus', { status })
  if (success(reply)) {
    // The home feed shows the goods of open studies only.
    setStorage('refreshWaterfall', 1)
    setStorage('homeRefresh', 1)
  }
  return reply
}
