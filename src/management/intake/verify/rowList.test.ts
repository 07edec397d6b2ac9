import { expect, test } from 'vitest'
import { rowList } from './rowList'

interface Row {
  id?: string
  name: string
  grade?: number
}

/** A list with one stored row, "边城", and a server that gives ids to new rows. */
function setUp() {
  const list = rowList<Row>(({ name }) => name)
  let stored: Row[] = [{ id: '1', name: '边城' }]
  let lastId = 1
  list.merge(stored)

  function send(outcome: 'answered' | 'answer lost' | 'request lost' | 'refused', without?: number) {
    const sent = list.send(without)
    if (outcome === 'answered' || outcome === 'answer lost') {
      const gone = [...sent.deletedIds, ...sent.rows.map(({ id }) => id)]
      stored = [
        ...stored.filter(({ id }) => !gone.includes(id)),
        ...sent.rows.map((row) => ({ ...row, id: row.id || String(++lastId) })),
      ]
    }
    return () => (outcome === 'answered' ? sent.confirm() : outcome === 'refused' && sent.withdraw())
  }

  /** What the server holds after the next complete save. */
  function settled() {
    if (list.awaitsMerge()) list.merge(stored)
    send('answered')()
    list.merge(stored)
    expect(list.lines.map(({ row }) => row)).toEqual(stored)
    expect(list.deletedIds).toEqual([])
    return stored
  }

  return { list, send, settled }
}

const outcomes = ['answered', 'answer lost', 'request lost', 'refused'] as const

test.each(outcomes)('%s: copies of one title are neither lost nor doubled', (outcome) => {
  const { list, send, settled } = setUp()
  list.put({ name: '边城' })
  list.put({ name: '呐喊' })
  const answer = send(outcome)
  list.put({ name: '边城' })
  answer()
  expect(settled().map(({ id, name }) => id + name)).toEqual(['1边城', '2边城', '3呐喊', '4边城'])
})

test.each(outcomes)('%s: what is corrected or removed during a save stays so', (outcome) => {
  const { list, send, settled } = setUp()
  const first = list.lines[0]!.key
  const corrected = list.put({ name: '呐喊' })
  const removed = list.put({ name: '彷徨' })
  const answer = send(outcome)
  list.put({ id: '', name: '野草', grade: 2 }, corrected)
  list.remove(removed)
  list.put({ id: '', name: '边城', grade: 3 }, first)
  answer()
  expect(settled()).toEqual([
    { id: '1', name: '边城', grade: 3 },
    { id: '2', name: '野草', grade: 2 },
  ])
})

test.each(outcomes)('%s: a removal is sent until it has arrived', (outcome) => {
  const { list, send, settled } = setUp()
  list.remove(list.lines[0]!.key)
  list.put({ name: '边城', grade: 2 })
  send(outcome)()
  expect(settled()).toEqual([{ id: '2', name: '边城', grade: 2 }])
})

test.each([
  ['answered', 0],
  ['answer lost', 0],
  ['request lost', 1],
  ['refused', 1],
] as const)(
  '%s: a row that is deleted at once leaves only when the server has dropped it',
  (outcome, left) => {
    const { list, send, settled } = setUp()
    send(outcome, list.lines[0]!.key)()
    expect(settled()).toHaveLength(left)
  },
)

test('a list that arrived without an answer is saved as far as the server holds it', () => {
  const { list } = setUp()
  for (const name of ['呐喊', '彷徨']) list.put({ name })
  list.send()
  list.arrived()
  list.merge([
    { id: '1', name: '边城' },
    { id: '2', name: '呐喊' },
  ])
  expect(list.lines.map(({ row, saved }) => [row.name, saved])).toEqual([
    ['边城', true],
    ['呐喊', true],
    ['彷徨', false],
  ])
})
