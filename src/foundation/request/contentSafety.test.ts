// @vitest-environment happy-dom
import { beforeEach, expect, test, vi } from 'vitest'
import {
  contentKey,
  highlightSegments,
  registerContentSafetyHost,
  showContentSafetyFeedback,
  snapshotContentTexts,
} from './contentSafety'

const { showModal, stack } = vi.hoisted(() => ({ showModal: vi.fn(), stack: [{ route: 'a' }] }))
vi.mock('@/runtime/overlays', () => ({
  hideLoading: vi.fn(),
  hideToast: vi.fn(),
  isCovered: vi.fn(),
  panels: [],
  showModal,
}))
vi.mock('@/runtime/pages', () => ({ topPage: () => stack.at(-1) }))

beforeEach(() => {
  stack.splice(1)
  showModal.mockReset()
})

test('the key of a text is the one that the server computes', () => {
  expect(contentKey('abc')).toBe('3:17862:27e7b71d')
  expect(contentKey('📚')).toMatch(/^2:/)
})

test('a snapshot holds every text of the fields and of the query once', () => {
  const fields: Record<string, unknown> = { title: '红楼梦', amount: 3, empty: '', items: [{ note: '好书' }] }
  fields.self = fields
  const snapshot = snapshotContentTexts(
    fields,
    '/add?title=%E7%BA%A2%E6%A5%BC%E6%A2%A6&a=x+y=z&bad=%E7&b?c=no',
  )
  expect([...snapshot.values()].sort()).toEqual(['x y=z', '好书', '红楼梦'].sort())
})

test.each([
  [
    [
      [5, 9],
      [2, 6],
    ],
    ['01', '[2345678]', '9ab'],
  ],
  [
    [
      [2, 4],
      [4, 6],
    ],
    ['01', '[2345]', '6789ab'],
  ],
  [[[0, 12]], ['[0123456789ab]']],
  [[[3, 3], [-1, 2], [2, 13], [1, 2, 3], [1, 2.5], 'x', null], []],
  [undefined, []],
])('ranges %j', (ranges, pieces) => {
  const segments = highlightSegments('0123456789ab', ranges)
  expect(segments.map(({ text, highlight }) => (highlight ? `[${text}]` : text))).toEqual(pieces)
})

test('the last host of the page on top shows the message and the rejected texts', () => {
  const hosts = [vi.fn(), vi.fn(), vi.fn()] as const
  registerContentSafetyHost(hosts[0])
  const unregister = registerContentSafetyHost(hosts[1])
  stack.push({ route: 'b' })
  registerContentSafetyHost(hosts[2])
  stack.pop()

  const key = contentKey('坏书')
  const snapshot = snapshotContentTexts({ note: '坏书' }, '/add')
  const highlights = [
    null,
    { contentKey: 'unknown', ranges: [[0, 1]] },
    { contentKey: key, ranges: [[5, 9]] },
    { contentKey: key, ranges: [[0, 1]] },
    { contentKey: key, ranges: [[1, 2]] },
  ]
  const reply = { resultCode: '002004', resultDes: '内容不合规', data: { highlights } }
  expect(showContentSafetyFeedback(reply, snapshot)).toBe(true)
  const segments = [
    { text: '坏', highlight: true },
    { text: '书', highlight: false },
  ]
  expect(hosts[1]).toHaveBeenCalledWith({ message: '内容不合规', previews: [{ key, segments }] })

  unregister()
  showContentSafetyFeedback({ resultCode: '002004', data: null }, snapshot)
  expect(hosts[0]).toHaveBeenCalledWith({ message: '', previews: [] })
  expect(hosts.map((host) => host.mock.calls.length)).toEqual([1, 1, 0])
})

test('a page without a host gets a plain dialog, another reply none', () => {
  stack.push({ route: 'c' })
  expect(showContentSafetyFeedback({ resultCode: '000000' }, new Map())).toBe(false)
  expect(showModal).not.toHaveBeenCalled()
  expect(showContentSafetyFeedback({ resultCode: '002004', resultDes: '内容不合规' }, new Map())).toBe(true)
  expect(showModal).toHaveBeenCalledWith(
    expect.objectContaining({ content: '内容不合规', showCancel: false }),
  )
})
