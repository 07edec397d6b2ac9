// @vitest-environment happy-dom
import { expect, test } from 'vitest'
import { usePagedList } from '../async/usePagedList'
import { parseReply, type Rows } from './index'
import { rowsOf, rowsOfIds } from './rowsOf'

const replyOf = (body: object) => parseReply<Rows<{ id?: unknown }>>(JSON.stringify(body))

test.each([
  [0, '000000'],
  [2004, '002004'],
  [101010, '101010'],
  ['9', '9'],
])('the result code %j is read as %j', (resultCode, text) => {
  expect(replyOf({ resultCode }).resultCode).toBe(text)
})

test.each([
  [{ resultCode: 0, data: null }, [], 'empty'],
  [{ resultCode: 0, data: { list: null, nextPage: null } }, [], 'empty'],
  [{ resultCode: 0, data: [null, { id: 1 }] }, [{ id: 1 }], 'end'],
  [{ resultCode: 0, data: { list: [{ id: 1 }, null], nextPage: '0' } }, [{ id: 1 }], 'end'],
  [
    { resultCode: 0, data: { list: [{ id: null }, { id: null }], nextPage: 2 } },
    [{ id: null }, { id: null }],
    'more',
  ],
  [{ resultCode: '999999', data: null }, undefined, 'failed'],
])('%j has the rows %j and leaves a list in the state "%s"', async (body, rows, state) => {
  expect(rowsOf(replyOf(body))).toEqual(rows)
  const list = usePagedList(async () => replyOf(body))
  await list.reload()
  expect([list.rows.value, list.state.value]).toEqual([rows ?? [], state])
})

test('the rows of several hundred ids are shown only when all have come', async () => {
  const rows = Array.from({ length: 400 }, (_, index) => ({ id: String(index) }))
  const read = (refused?: string) =>
    rowsOfIds(rows.map(({ id }) => id).join(), async (ids) => {
      const data = ids.split(',').map((id) => ({ id }))
      return replyOf(
        data.some(({ id }) => id === refused) ? { resultCode: '999999' } : { resultCode: 0, data },
      )
    })
  expect(await read()).toEqual(rows)
  expect(await read('200')).toBeUndefined()
})
