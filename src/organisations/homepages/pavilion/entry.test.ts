import { expect, test } from 'vitest'
import { readEntry } from './entry'

test.each([
  [{ scene: '001%2CO7' }, { warehouseCode: '001', ownerId: 'O7', outside: true }],
  [{ scene: '001,O7' }, { warehouseCode: '001', ownerId: 'O7' }],
  [{ scene: '001%O7%x' }, { warehouseCode: '001', ownerId: 'O7' }],
  [{ scene: '001' }, { warehouseCode: '', ownerId: '', outside: true }],
  [
    { scene: '001,O7', warehouseCode: '002', id: '' },
    { warehouseCode: '002', ownerId: 'O7' },
  ],
  [
    { from: 'share', inviterShareBookNo: '88' },
    { outside: true, inviter: '88' },
  ],
  [
    { inviterShareBookNo: '88', applyJoin: '1' },
    { outside: false, inviter: '', applyJoin: true },
  ],
])('the query %j asks for %j', (query, entry) => expect(readEntry(query)).toMatchObject(entry))
