// @vitest-environment happy-dom
import { expect, test } from 'vitest'
import { settleContext, type HomeContext } from './homeContext'
import { buildMenu } from './menu'

const menuOf = (codes: number[], context: Partial<HomeContext> = {}, discountCode = '', now?: number) =>
  buildMenu(
    codes.map((code) => ({ operateCode: 990100 + code, operateName: `name ${code}` })),
    context,
    discountCode,
    now,
  )

test.each([
  [[1, 4, 9], {}, [9, 4, 1]],
  [[23, 4, 3, 99, 6, 2, 5, 9, 7], {}, [9, 5, 6, 3, 4, 23, 99, 7]],
  [[13, 14, 15], { smartCabinetType: 2 }, [15]],
  [[13, 14, 15], { smartCabinetType: 1 }, [13, 14, 15]],
] as const)('the menu %j in %j is placed as %j', (codes, context, placed) =>
  expect(menuOf([...codes], context).map(({ operateCode }) => Number(operateCode) - 990100)).toEqual(placed),
)

test.each([
  ['1', ['共享订单', '共享上架', '借阅订单', '运营数据', 'name 7']],
  ['4', ['图书订单', '图书上架', '借阅订单', '统计数据', 'name 7']],
])('names in a pavilion of kind %s', (warehouseType, names) =>
  expect(menuOf([5, 6, 4, 12, 7], { warehouseType }).map(({ name }) => name)).toEqual(names),
)

test.each([
  ['at its last moment', {}, '123456', true],
  ['without a code', {}, '', false],
  ['switched off', { vipDiscountStatus: 1 }, '123456', false],
  ['not begun', { vipDiscountStartTime: '2025-03-01 12:00:01' }, '123456', false],
  ['over', { vipDiscountEndTime: '2025-03-01 11:59:59' }, '123456', false],
  ['without an end', { vipDiscountEndTime: null }, '123456', false],
])('the discount code %s', (_, change, code, shown) => {
  const running = {
    vipDiscountStatus: '2',
    vipDiscountStartTime: '2025-01-01 00:00:00',
    vipDiscountEndTime: '2025-03-01 12:00:00',
  }
  expect(menuOf([17], { ...running, ...change }, code, +new Date(2025, 2, 1, 12))).toHaveLength(+shown)
})

test('a pavilion that is still listed stays current; any other is replaced whole', () => {
  const pavilions = [
    { warehouseCode: 'A', warehouse: '甲', warehouseType: 1, ownerId: 'a', ownerType: 1 },
    { warehouseCode: 'B', warehouse: '乙', warehouseType: 4, ownerId: 'b', latticeName: '新' },
  ] as const
  const held = { warehouseName: '旧名', warehouseType: 4, latticeName: '旧' }
  expect(settleContext({ ...held, codeWarehouse: 'B' }, [...pavilions])).toMatchObject({
    codeWarehouse: 'B',
    warehouseName: '乙',
    ownerId: 'b',
    latticeName: '新',
  })
  expect(settleContext({ ...held, codeWarehouse: 'C', ownerId: 'c' }, [...pavilions])).toMatchObject({
    codeWarehouse: 'A',
    warehouseName: '甲',
    warehouseType: 1,
    ownerId: 'a',
    latticeName: 'Pagora',
  })
  expect(settleContext({ ...held, codeWarehouse: 'B' }, [])).toBeUndefined()
})
