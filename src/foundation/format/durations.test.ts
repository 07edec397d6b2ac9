import { expect, test } from 'vitest'
import { borrowDurationParts, formatDuration, type DurationOptions } from './durations'

test.each<[number | string, DurationOptions, string]>([
  [90061, {}, '1天1小时1分钟1秒'],
  [90061, { minUnit: 'minute', minuteLabel: '分' }, '1天1小时1分'],
  [59.9, { minUnit: 'minute' }, '不足1分钟'],
  [3600, { minUnit: 'hour' }, '1小时'],
  [3599, { minUnit: 'hour' }, '不足1小时'],
  [0, {}, '已结束'],
  [-5, { zeroText: '已到期' }, '已到期'],
  ['soon', {}, '已结束'],
])('%s seconds with %j', (seconds, options, text) => expect(formatDuration(seconds, options)).toBe(text))

test.each([
  [90061, '1天', '1小时'],
  [200000, '2天', '7小时'],
  [3700, '1小时', '1分钟'],
  [86400, '1天', ''],
  [30, '不足1分钟', ''],
  [0, '不足1分钟', ''],
])('%d seconds in two parts', (seconds, ...parts) => expect(borrowDurationParts(seconds)).toEqual(parts))
