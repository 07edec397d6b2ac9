import { expect, test } from 'vitest'
import { store } from '@/foundation/store'
import { setStorage } from '@/phone/storage'
import { dropStaleSharer, sharingOrganizeId } from './sharer'

test.each([
  ['an organisation shares on its own pages', 'O004', 'O004'],
  ["elsewhere the books are the reader's own, whatever was chosen earlier", '', ''],
])('%s', (_, organizeId, owner) => {
  setStorage('organizeId', organizeId)
  store.setValue('jointlyOrganizate', { id: 'O004', organizeType: '1' })
  dropStaleSharer()
  expect(sharingOrganizeId()).toBe(owner)
})
