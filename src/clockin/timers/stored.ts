import type { Reminders } from './countdown'

declare module '@/phone/storage' {
  interface Stored {
    /** The minutes chosen; present while a count-down exists. */
    remainingTimeFrozen: number
    /** The seconds still to count. */
    remainingTime: string
    /** The count-down is paused. */
    remainingTemp: boolean
    reminderType: Reminders
    /** The seconds that the stopwatch has counted. */
    keepTime: string
    /** The stopwatch runs. */
    keepTimeTemp: boolean
  }
}
