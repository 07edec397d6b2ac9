import { computed, reactive } from 'vue'
import { useRecord } from '@/foundation/async/useRecord'
import type { ImageValue } from '@/foundation/format/images'
import { getData, success, type Rows } from '@/foundation/request'

export * from './clockInTypes'

/** A reading clock-in. */
export interface UserPunchClock {
  id: string
  /** The titles read, each in 《》, joined by "@@@@". */
  bookName?: string
  comment?: string
  /** Minutes. */
  readTime?: string
  /** The first picture is the cover. */
  imageId?: ImageValue
  /** See `privacyStatus`. */
  privacyStatus?: number | string
  /** A pavilion's code or an organisation's id. */
  privacyScope?: string
  /** See `clockInTypes`. */
  punchClockType?: number | string
  userId?: string
  userName?: string
  userImage?: string
  createTime?: string
  /** See `postStatus`. */
  status?: number | string
  rejectionReason?: string
  like?: boolean
  likesNum?: number
}

export const titleSeparator = '@@@@'

export const titlesRead = ({ bookName }: UserPunchClock) =>
  bookName?.split(titleSeparator).filter(Boolean).join('，') ?? ''

/** The user's own clock-ins, the newest first. */
export const queryClockIns = (fields: object) =>
  getData<Rows<UserPunchClock>>('/client/userPunchClock/query', fields)

/** Days with a clock-in. */
export type UserReadTimeStat = Record<
  'monthClockDay' | 'yearClockDay' | 'continuousClockDay' | 'totalClockDay',
  string
>

/** The four counts as texts; a missing one is "0". */
export function readTimeStat(sent?: Partial<Record<keyof UserReadTimeStat, unknown>> | null) {
  const count = (name: keyof UserReadTimeStat) => String(Number(sent?.[name]) || 0)
  return {
    monthClockDay: count('monthClockDay'),
    yearClockDay: count('yearClockDay'),
    continuousClockDay: count('continuousClockDay'),
    totalClockDay: count('totalClockDay'),
  } satisfies UserReadTimeStat
}

/** The user's clock-in days and the minutes timed today. A failed load leaves the last values. */
export function useReadingFigures() {
  const days = useRecord(async () => {
    const reply = await getData<UserReadTimeStat>('/client/userReadTimeStat/detail')
    return success(reply) ? readTimeStat(reply.data) : undefined
  }, readTimeStat())
  const minutes = useRecord(async () => {
    const reply = await getData<number>('/client/userReadTime/queryNowDayReadTime')
    return success(reply) ? Number(reply.data) || 0 : undefined
  }, 0)

  return reactive({
    stat: computed(() => days.record.value ?? readTimeStat()),
    nowDayReadTime: computed(() => minutes.record.value ?? 0),
    isRead: computed(() => ({ days: !!days.record.value, minutes: minutes.record.value !== undefined })),
    load: () => Promise.all([minutes.load(), days.load()]),
  })
}

export type ReadingFigures = ReturnType<typeof useReadingFigures>
