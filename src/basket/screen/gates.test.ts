import { expect, it } from 'vitest'
import type { NewBookRow } from '../bookBasket'
import type { StudyRoomGroup } from '../studyCart'
import { borrowRefusal, purchaseRefusal, type Chosen, type PlacedRow } from './gates'

const row = (given: Partial<PlacedRow> = {}): PlacedRow => ({
  id: '1',
  type: 1,
  warehouse: '泉城路书阁',
  warehouseCode: '001',
  borrowStatus: '1',
  secondStatus: '1',
  status: '1',
  ...given,
})
const product = (given: Partial<PlacedRow> = {}) => row({ type: 4, borrowStatus: '2', ...given })
const room = (...deliveryTypes: number[]) =>
  ({ id: 'room', products: deliveryTypes.map((deliveryType) => ({ deliveryType })) }) as StudyRoomGroup
const newBook = {} as NewBookRow

const cases: [what: string, chosen: Partial<Chosen>, borrow?: string, buy?: string][] = [
  ['books of two pavilions', { rows: [row(), row({ warehouseCode: '002' })] }],
  [
    'books on loan, but for sale',
    { rows: [row(), row({ borrowStatus: '2' })] },
    '当前选中列表内存在不可借阅的图书',
  ],
  [
    'books that are not for sale',
    { rows: [row(), row({ secondStatus: '2' })] },
    undefined,
    '当前选中列表内存在不可购买的图书',
  ],
  ['copies kept on the phone', { phone: 2 }, undefined, '内部书阁图书暂不支持购买'],
  [
    'those with other books',
    { phone: 1, rows: [row()] },
    '不同书阁类型，暂不支持合并下单',
    '不同书阁类型，暂不支持合并下单',
  ],
  ['new books', { newBooks: [newBook, newBook] }, '当前选中列表内存在不可借阅的图书'],
  [
    'new and used books',
    { newBooks: [newBook], rows: [row()] },
    '当前选中列表内存在不可借阅的图书',
    '新书请单独购买',
  ],
  [
    'products sent the same way',
    { rows: [product({ collectType: '自提' }), product({ collectType: '1' })] },
    '商品不支持借阅',
  ],
  [
    'products sent in different ways',
    { rows: [product({ collectType: '1' }), product({ collectType: '1,2' })] },
    '商品不支持借阅',
    '当前选中商品配送方式不一致',
  ],
  [
    'products of two pavilions',
    { rows: [product(), product({ warehouseCode: '002' })] },
    '商品不支持借阅',
    '商品暂不支持跨书阁合并下单',
  ],
  [
    'sold-out products',
    { rows: [product({ status: '2' })] },
    '商品不支持借阅',
    '当前选中商品存在不可购买商品',
  ],
  ['products and books', { rows: [product(), row()] }, '商品不支持借阅', '商品与图书暂不支持合并下单'],
  ['goods of a study', { rooms: [room(1, 3)] }, '个人书房商品不支持借阅'],
  [
    'goods that can neither be sent nor fetched together',
    { rooms: [room(1, 2)] },
    '个人书房商品不支持借阅',
    '所选商品配送方式不一致，请分开购买',
  ],
  [
    'goods of two studies',
    { rooms: [room(1), room(1)] },
    '个人书房商品不支持借阅',
    '不同个人书房的商品请分开购买',
  ],
  [
    'goods of a study and a book',
    { rooms: [room(1)], rows: [row()] },
    '个人书房商品不支持借阅',
    '个人书房商品请单独购买',
  ],
]

it.each(cases)('a checkout and %s', (_what, given, borrow, buy) => {
  const chosen: Chosen = { rows: [], newBooks: [], rooms: [], phone: 0, ...given }
  expect([borrowRefusal(chosen), purchaseRefusal(chosen)]).toEqual([borrow, buy])
})
