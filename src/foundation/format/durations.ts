import type { Seconds } from './dates'
import { twoDigits } from './text'

export interface DurationOptions {
  /** The smallest unit that is shown. */
  minUnit?: 'hour' | 'minute' | 'second'
  minuteLabel?: string
  /** Shown when no time is left. */
  zeroText?: string
}

/** Splits a duration into its non-zero units: ["1天", "2小时"]. */
function durationParts(
  seconds: Seconds,
  { minUnit = 'second', minuteLabel = '分钟', zeroText = '已结束' }: DurationOptions = {},
) {
  let left = Math.floor(Number(seconds))
  if (!Number.isFinite(left) || left <= 0) return [zeroText]
  const parts: string[] = []
  const units = [
    ['day', 86400, '天'],
    ['hour', 3600, '小时'],
    ['minute', 60, minuteLabel],
    ['second', 1, '秒'],
  ] as const
  for (const [unit, length, label] of units) {
    const count = Math.floor(left / length)
    left %= length
    if (count) parts.push(`${count}${label}`)
    if (unit === minUnit) break
  }
  if (parts.length) return parts
  return [minUnit === 'hour' ? '不足1小时' : '不足1分钟']
}

export const formatDuration = (seconds: Seconds, options?: DurationOptions) =>
  durationParts(seconds, options).join('')

/** The two largest units of a duration; the second may be empty. */
export function borrowDurationParts(seconds: Seconds): [string, string] {
  const minUnit = Number(seconds) >= 86400 ? 'hour' : 'minute'
  const [first = '', second = ''] = durationParts(seconds, { minUnit, zeroText: '不足1分钟' })
  return [first, second]
}

/** "04:07"; the minutes go on past an hour. */
export function playTime(seconds?: Seconds) {
  const whole = Math.max(0, Math.floor(Number(seconds)) || 0)
  return [Math.floor(whole / 60), whole % 60].map(twoDigits).join(':')
}
