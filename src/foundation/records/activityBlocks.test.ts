import { expect, test } from 'vitest'
import { activityBlockList } from './activityBlocks'

test.each([
  [null, []],
  ['', []],
  ['[]', []],
  ['周末共读', ['周末共读']],
  ['[亲子] 周末共读', ['[亲子] 周末共读']],
  ['[2025]', ['[2025]']],
  [
    '[{"type":"text","value":"一"},null,{"type":"text","value":""},{"type":"image","value":"i"}]',
    ['一', 'i'],
  ],
  [[{ type: 'text', value: '一', show: true, index: 7 }], ['一']],
])('blocks of %j', (stored, values) => {
  expect(activityBlockList(stored)).toMatchObject(
    values.map((value, index) => ({ value, index, show: false })),
  )
})
