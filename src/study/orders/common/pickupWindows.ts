import { dateText, isSameDay } from '../../common/dateTexts'

export const platformCourier = '京东快递'

/** Two hours in which the courier comes. */
export interface PickupWindow {
  start: number
  end: number
  /** "22:00–次日00:00" */
  label: string
  /** As requests carry them. */
  pickupStartTime: string
  pickupEndTime: string
}

export interface PickupDay {
  label: string
  windows: PickupWindow[]
}

const twoHours = 7_200_000
const formatRequestDate = (time: number) => dateText(time, 'YYYY-MM-DD HH:mm:00')

const nextDay = (time: number) => new Date(time).setDate(new Date(time).getDate() + 1)

function dayName(time: number, now: number) {
  if (isSameDay(time, now)) return '今天'
  return isSameDay(time, nextDay(now)) ? '明天' : dateText(time, 'M月D日')
}

/** "今天 14:00–16:00". Its day has another name tomorrow, so the text is made where it shows. */
export const windowText = ({ start, label }: PickupWindow, now = Date.now()) =>
  `${dayName(start, now)} ${label}`

/** The next 30 days with a window for each half hour; a day of which `keep` leaves no window is left out. */
export function pickupDays(now = Date.now(), keep: (window: PickupWindow) => boolean = () => true) {
  const today = new Date(now)
  const at = (day: number, minute: number) =>
    new Date(today.getFullYear(), today.getMonth(), today.getDate() + day, 0, minute).getTime()

  return Array.from({ length: 30 }, (_, day): PickupDay => {
    const windows = Array.from({ length: 48 }, (_, slot): PickupWindow => {
      const start = at(day, slot * 30)
      const end = start + twoHours
      const label = `${dateText(start, 'HH:mm')}–${slot >= 44 ? '次日' : ''}${dateText(end, 'HH:mm')}`
      const sent = { pickupStartTime: formatRequestDate(start), pickupEndTime: formatRequestDate(end) }
      return { start, end, label, ...sent }
    })
    return { label: dayName(at(day, 0), now), windows: windows.filter(keep) }
  }).filter(({ windows }) => windows.length)
}

/** It hasn't begun, and it ends by the deadline where there is one. */
export const isBookable = ({ start, end }: PickupWindow, deadline = 0, now = Date.now()) =>
  start > now && (!deadline || end <= deadline)

/** The window that starts at `start`, or else the first that can be booked. */
export function bookableWindow(days: PickupDay[], start?: number, now = Date.now()) {
  const windows = days.flatMap((day) => day.windows).filter((window) => isBookable(window, 0, now))
  return windows.find((window) => window.start === start) ?? windows.at(0)
}
