import { expect, test } from 'vitest'
import { newSession, takeReport, tick } from './listenSession'

const second = 1000

test('listened time is reported at the start, every 15 seconds and when the playing rests', () => {
  const session = newSession('r1', 1)
  const steps: [
    after: number,
    playing: boolean,
    kind: 'start' | 'step' | 'rest',
    sent: number | undefined,
  ][] = [
    [0, true, 'start', 0],
    [0, true, 'start', undefined],
    [5 * second, true, 'rest', 5],
    [0, true, 'rest', undefined],
    [5 * second, true, 'step', undefined],
    [5 * second, true, 'step', undefined],
    [4999, true, 'step', undefined],
    [1, true, 'step', 20],
    // The phone slept: five seconds count.
    [12 * second, true, 'rest', 25],
    // Ten minutes of pause count nothing, and neither does a clock that is set back.
    [600 * second, false, 'rest', undefined],
    [-30 * second, true, 'rest', undefined],
    [2 * second, true, 'rest', 27],
  ]
  let now = 1
  const sent = steps.map(([after, playing, kind]) => {
    now += after
    tick(session, playing, now)
    return takeReport(session, kind, 8.9)
  })
  expect(sent.map((report) => report?.listenSeconds)).toEqual(steps.map(([, , , seconds]) => seconds))
  expect(sent[0]).toMatchObject({ id: 'r1', positionSeconds: 0 })
  expect(sent[2]).toMatchObject({ sessionId: sent[0]!.sessionId, positionSeconds: 8 })
})
