/*
 * Checks how the query of the book page becomes an `Entry`, whether it comes from a list, a shared
 * link, a scan or a page that shows one full list. Cases compare only the fields they name.
 */
import { expect, test } from 'vitest'
import { readEntry, type Entry } from './entry'

const scanned = { isScanBook: true, isSecondScanCode: true, isHaveScanAgain: true }
/**
 * Holds no "000" even without its dashes; otherwise `readEntry` would take the code for the id of
 * a copy.
 */
const title = 'BJ12345678-9abc-def0-1234-56789abcdef0'
/**
 * The mere presence of `findBooks` in the query counts, not its text.
 */
const pavilion = { warehouseCode: '004', warehouseType: '1', findBooks: 'true' }

test.each<[string, Record<string, string>, Partial<Entry>]>([
  ['a list', { id: 'BJ1', booktype: '2' }, { id: 'BJ1', booktype: 2, scene: 0, findBooks: false }],
  ['a shared link', { id: 'BJ1', from: 'share' }, { scene: 1, isScanBook: false }],
  ['a pavilion', { id: 'BJ1', ...pavilion }, { findBooks: true, findwarehouseCode: '004' }],
  ['an ISBN scan', { id: 'BJ1', isHaveScanAgain: 'true' }, { isHaveScanAgain: true, isScanBook: false }],
  [
    'the code of a title',
    { scene: title.slice(2).replaceAll('-', '') },
    { id: title, shuahaoid: '', scene: 1 },
  ],
  [
    'the label of a copy',
    { scene: '100010008', from: 'scanCode' },
    { shuahaoid: '100010008', scene: 1, ...scanned },
  ],
  ['a shared copy', { scene: '100010008', from: 'share' }, { id: '', scene: 0, ...scanned }],
  ['an address', { q: 'https://x.cn/scene=100010008' }, { shuahaoid: '100010008', scene: 1, ...scanned }],
  ['an address of something else', { q: 'https://x.cn/' }, { shuahaoid: '', isScanBook: false }],
])('opened by %s', (_by, query, entry) => {
  expect(readEntry(query)).toMatchObject(entry)
})

test('the page of a full list shows the book of the page that opened it', () => {
  const first = { scene: '100010008', from: 'scanCode' }
  const { falai } = readEntry(first)
  const query = { bookpinMore: 'true', falai: JSON.stringify(falai) }
  expect(readEntry(query)).toEqual({ ...readEntry(first), bookpinMore: true })
  // Text that can't be parsed makes `readEntry` fall back to the page's own query, which has no id
  // here.
  expect(readEntry({ noteReadMore: 'true', falai: '{' })).toMatchObject({ id: '', noteReadMore: true })
})
