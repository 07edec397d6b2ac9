// @vitest-environment happy-dom
import { beforeEach, expect, it, vi } from 'vitest'
import { store } from '@/foundation/store'
import { getStorage, setStorage } from '@/phone/storage'
import type { BookBasketCategory } from '../bookBasket'
import type { KeptCopy } from '../internal/keptCopy'
import { useChangeBook } from './useChangeBook'

const server = vi.hoisted(() => ({ seen: [] as string[], warehouseType: 1, refuses: false, member: true }))

vi.mock('@/organisations/shared/warehouseAccess/useBorrowGate', () => ({
  useBorrowGate: () => async () => server.member,
}))
vi.mock('@/runtime/overlays', () => ({
  showToast: (text: string) => server.seen.push(text),
  showLoading: () => undefined,
  hideLoading: () => undefined,
}))
vi.mock('@/foundation/request', async (original) => {
  const getData = async (path: string) => ({
    resultCode: '000000',
    data: path.endsWith('detail')
      ? { warehouseType: server.warehouseType }
      : [{ warehouse: '', warehouseCode: '001', bookItemCategoryList: copies }],
  })
  const post = async (path: string) => {
    const [, action = ''] = /bookBasket\/(\w+)/.exec(path) ?? []
    server.seen.push(action)
    return action === 'add' && server.refuses ? undefined : { resultCode: '000000' }
  }
  return { ...(await original<object>()), getData: getData, post }
})

const copy = { categoryId: 'BJ1', warehouseId: '001', status: 1, shareBookFreeType: 1, latticeId: '001-1-1' }
const copies = [
  { ...copy, id: 'C1', secondHandFineness: 3 },
  { ...copy, id: 'C2', secondHandFineness: 2 },
]
const own = { categoryId: 'BJ1', categoryName: '史记', bookItemId: 'C1', warehouseCode: '001' }

beforeEach(() => {
  localStorage.clear()
  store.loginStatus = true
  Object.assign(server, { seen: [], warehouseType: 1, refuses: false, member: true })
})

it('deletes a row only when its new copy is in the basket', async () => {
  const added = vi.fn()
  const { changeBook } = useChangeBook(added)
  const row = { ...own, id: 'row', type: 1 } as BookBasketCategory
  server.refuses = true
  await changeBook(row)
  expect(server.seen).toEqual(['add'])
  expect(added).not.toHaveBeenCalled()

  server.refuses = false
  await changeBook(row)
  expect(server.seen).toEqual(['add', 'add', '添加成功', 'delete'])
  expect(added).toHaveBeenCalledOnce()
})

it('lets members put another copy in place of one that the phone keeps', async () => {
  const kept = ['C0', 'C1'].map((bookItemId) => ({ bookItemId }))
  setStorage('findBooksBasket', kept)
  const { changeAnotherBook } = useChangeBook(() => undefined)
  Object.assign(server, { warehouseType: 4, member: false })
  await changeAnotherBook({ ...own, id: 'C1' } as KeptCopy)
  expect(getStorage('findBooksBasket')).toEqual(kept)

  server.member = true
  await changeAnotherBook({ ...own, id: 'C1' } as KeptCopy)
  expect(getStorage('findBooksBasket')).toMatchObject([{ bookItemId: 'C2' }, { bookItemId: 'C0' }])
})

it('offers several copies by their condition before anything changes', async () => {
  const { chooser, scanWithIsbnCode, joinBasketConfirm } = useChangeBook(() => undefined)
  await scanWithIsbnCode('97870229945')
  expect(server.seen).toEqual(['请扫描图书背面条形码'])
  await scanWithIsbnCode('978-7-02-299450-0')
  expect(chooser).toMatchObject({ chooseOneDialog: true, chosen: 'C2' })
  expect(server.seen).toHaveLength(1)
  chooser.chosen = 'C1'
  await joinBasketConfirm()
  expect(chooser.chooseOneDialog).toBe(false)
})
