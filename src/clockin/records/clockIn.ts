import { plainRefusals } from '@/foundation/device/pickPictures'
import { datePart, time, type DateText, momentOf } from '@/foundation/format/dates'
import { nextPage } from '@/foundation/request/paging'
import { rowsOf } from '@/foundation/request/rowsOf'
import { queryClockIns, titleSeparator, type UserPunchClock } from '@/knowledge/shared/userPunchClock'
import { pickAndUpload } from '@/knowledge/shared/writing/pictures'
import type { Source } from '@/phone/pictureSource'

export const mostPictures = 9

export const weekdays = ['日', '一', '二', '三', '四', '五', '六']

/** "3月5日 星期二" */
export const dayHeading = (date: Date) =>
  `${date.getMonth() + 1}月${date.getDate()}日 星期${weekdays[date.getDay()]}`

/** "2024年03月05日 星期二"; empty when the date can't be read. */
export function publishedOn(createTime: DateText) {
  const moment = momentOf(createTime)
  return moment ? `${time(createTime, 'quanbu')} 星期${weekdays[new Date(moment).getDay()]}` : ''
}

/** "2024-03-05" */
export const dayOf = (clockIn?: UserPunchClock) => datePart(clockIn?.createTime)

/** "2024年03月" */
export function monthOf(clockIn?: UserPunchClock) {
  const [year, month] = dayOf(clockIn).split('-')
  return month ? `${year}年${month}月` : ''
}

export const daysInMonth = (year: number, month: number) => new Date(year, month, 0).getDate()

function eachTitle(bookName: string, change: (title: string) => string) {
  return bookName.split(titleSeparator).filter(Boolean).map(change).join(titleSeparator)
}

/** Puts typed titles into one pair of 《》 each. */
export const rewrapped = (bookName: string) =>
  eachTitle(bookName, (title) => {
    const bare = title.replace('《', '').replace('》', '')
    return bare && `《${bare}》`
  })

/** Puts 《》 around the titles that lack them. */
export const wrapped = (bookName: string) =>
  eachTitle(bookName, (title) => (title.includes('《') && title.includes('》') ? title : `《${title}》`))

/** The days of this month with a clock-in; nothing when a request failed. */
export async function getClockDate() {
  const month = { pageSize: 31, createTimeGreaterThan: `${time('', 'day').slice(0, 8)}01 00:00:00` }
  const days = new Set<number>()
  // A day may have several clock-ins, so a month can take more than one page.
  for (let pageNum = 1; pageNum;) {
    const reply = await queryClockIns(pageNum === 1 ? month : { ...month, pageNum })
    const rows = rowsOf(reply)
    if (!rows) return
    for (const row of rows) days.add(Number(dayOf(row).split('-')[2]))
    pageNum = rows.length < month.pageSize ? 0 : nextPage(reply.data, rows, pageNum, month.pageSize)
  }
  return days
}

/** Lets the reader pick pictures for a clock-in that has `taken` already; resolves with their ids. */
export const clockInPictures = (from: Source, taken = 0, onFail?: () => unknown) =>
  pickAndUpload({ from, count: mostPictures - taken, checkKind: true, refusals: plainRefusals, onFail })
