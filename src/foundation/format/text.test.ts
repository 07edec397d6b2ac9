import { expect, test } from 'vitest'
import { jiequName } from './text'

test.each([
  ['红楼梦', 3, '红楼梦'],
  ['红楼梦图咏', 3, '红楼梦...'],
  ['书📚房间', 2, '书📚...'],
  [null, 3, ''],
])('%s cut to %d', (text, length, cut) => expect(jiequName(text, length)).toBe(cut))
