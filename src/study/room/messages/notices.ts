import { getData, postJson, type Flag, type Rows } from '@/foundation/request'
import type { NoticeCategory, StudyNotification } from '../../common/studyNotification'

export const noticeCategories = [
  { key: 'order', title: '订单通知', icon: 'i-tabler-receipt', tone: 'bg-brand-tint text-brand' },
  { key: 'afterSale', title: '售后通知', icon: 'i-tabler-headset', tone: 'bg-price-tint text-price' },
  { key: 'platform', title: '平台通知', icon: 'i-tabler-speakerphone', tone: 'bg-teal-tint text-teal' },
] as const

const path = '/client/personalBookstore/notifications'

export const queryNotices = (category: NoticeCategory, pageNum: number, pageSize: number) =>
  getData<Rows<StudyNotification>>(path, { category, pageNum, pageSize }, 'wutip')

export const queryUnreadNotices = () =>
  getData<Partial<Record<NoticeCategory, unknown>>>(
    '/client/personalBookstore/notifications/unread',
    {},
    'wutip',
  )

export const markNoticesRead = (category: NoticeCategory, flag: Flag) =>
  postJson(`/client/personalBookstore/notifications/read?category=${category}`, {}, flag)
