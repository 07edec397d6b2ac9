import type { UserPunchClock } from './userPunchClock'

/** Whether a clock-in shows the titles that were read, and the minutes. */
export const clockInTypes = { withReading: '1', withoutReading: '2' } as const

type Typed = Pick<UserPunchClock, 'punchClockType'>

export const showsReading = ({ punchClockType }: Typed) => String(punchClockType) === clockInTypes.withReading
export const hidesReading = ({ punchClockType }: Typed) =>
  String(punchClockType) === clockInTypes.withoutReading
