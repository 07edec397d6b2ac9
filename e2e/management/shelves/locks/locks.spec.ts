import { expect, test, type Phone } from '../../../fixtures'
import { press, radio } from '../../../steps'
import { asKeeper } from '../../keeper'

const list = 'pagesmanagement/smartLock/lockList'
const overBluetooth = { timeout: 20_000 }

const sent = async (app: Phone, action: string) =>
  (await app.page.waitForRequest(`**/bookSmartLock/${action}`)).postDataJSON() as unknown
const tick = (app: Phone, name: string | RegExp) => app.screen.getByRole('checkbox', { name })

test('a lock found over Bluetooth is bound to a column, and its door opens', async ({ app, server }) => {
  const spare = server.db.smartLocks.find(({ warehouseCode }) => !warehouseCode)!
  const bound = server.db.smartLocks[0]!
  await app.open(`/${list}?warehouseCode=001`, asKeeper(server.db, {}, { electricity: 1 }))
  await app.tap('绑定设备')
  await expect(tick(app, spare.lockMacAddress)).toBeVisible(overBluetooth)
  await expect(tick(app, bound.lockMacAddress)).toBeHidden()
  await app.tap('绑定设备')
  await expect(app.toast).toHaveText('请选择设备')

  await tick(app, spare.lockMacAddress).tap()
  await app.tap('绑定设备')
  await radio(app, '1').tap()
  await tick(app, '1-1-2').tap()
  await expect(tick(app, '1-2-1')).toBeDisabled()
  await tick(app, '1-2-2').tap()
  const binding = sent(app, 'updateByMac')
  await app.tap('确定')
  expect(await binding).toEqual([
    { warehouseCode: '001', lockMacAddress: spare.lockMacAddress, bookLattices: '001-1-1-2,001-1-2-2' },
  ])
  await expect(app.toast).toHaveText('绑定成功')
  await expect(tick(app, spare.lockMacAddress)).toBeHidden()

  await app.tap('已绑定设备')
  await tick(app, spare.serialNumber).tap()
  await app.tap('修改格子')
  await tick(app, '1-3-2').tap()
  await tick(app, '1-2-2').tap()
  const change = sent(app, 'update')
  await app.tap('确定')
  expect(await change).toMatchObject({
    id: spare.id,
    addBookLattices: '001-1-3-2',
    deleteBookLattices: '001-1-2-2',
  })
  await expect(app.toast).toHaveText('切换成功')

  // Its shelf isn't listed now, so its lattices can't be shown: the next tick must not add to them.
  const shelf = server.db.shelves.find(({ shelfCode }) => shelfCode === '001-1')!
  shelf.status = '2'
  await app.tap('修改格子')
  await app.sees('已选 2')
  await tick(app, '4-1FL').tap()
  await app.sees('已选 1')
  await app.back()
  shelf.status = '1'

  await app.page.goto(`${server.origin}/#/pagesmanagement/pages/openManagement?warehouseCode=001`)
  await radio(app, '1').tap()
  await app.tap('1-2-2')
  await expect(app.toast).toHaveText('当前格子不是智能锁格子')
  await app.tap('1-3-2')
  await expect(app.page.getByLabel('柜门 1-1-2，开着')).toBeAttached(overBluetooth)
  const { battery } = server.db.lockDevices.find(
    ({ lockMacAddress }) => lockMacAddress === spare.lockMacAddress,
  )!
  await app.sees(`电量：${battery}%`)

  await radio(app, '4').tap()
  await app.tap('电量：点击/开锁后查看')
  await expect(app.screen.getByText(/电量：\d+%/)).toHaveCount(1, overBluetooth)
  await expect(app.page.getByLabel('柜门 4-1FL，关着')).toBeAttached()
})

test('a free lock is assigned, moved to another pavilion and released', async ({ app, server }) => {
  const spare = server.db.smartLocks.find(({ warehouseCode }) => !warehouseCode)!
  await app.open(`/${list}?warehouseCode=001`, asKeeper(server.db))
  await app.tap('新增')
  await app.tap('请选择格子')
  await tick(app, '4-1FL').tap()
  await app.tap('确定')
  await app.tap('请选择智能锁')
  await app.back()
  await app.tap('请选择智能锁')
  await app.tap(`锁号：${spare.serialNumber}`)
  await app.tap('确定')
  // The lattices were chosen before the lock, and are new to it all the same.
  const assigned = sent(app, 'update')
  await app.tap('保存')
  expect(await assigned).toMatchObject({ id: spare.id, addBookLattices: '001-4-1FL' })
  await expect(app.toast).toHaveText('格子已关联其他智能锁')
  await app.tap('4-1FL')
  await tick(app, '4-1FL').tap()
  await app.tap('确定')
  await app.tap('保存')
  await expect(app.toast).toHaveText('请选择关联格子')
  await app.tap('请选择格子')
  await radio(app, '2').tap()
  await tick(app, '2-1-1').tap()
  await app.tap('确定')
  await app.tap('保存')
  await app.isAt(list)

  await app.tap(spare.serialNumber)
  await press(app, '编辑')
  await expect(app.toast).toHaveText('当前状态不可修改')
  await app.loseAnswer('bookSmartLock/disable')
  for (const text of ['更多', '停用', '确定']) await app.tap(text)
  await expect(app.screen.getByText('已停用')).toBeVisible()
  await app.tap('编辑')
  await app.isAt('pagesmanagement/smartLock/lockAdd')
  await app.settle()
  for (const text of ['泉城路书阁', '大明湖社区书阁', '请选择格子', '4-1-1', '确定']) await app.tap(text)
  const moved = sent(app, 'update')
  await app.tap('保存')
  expect(await moved).toMatchObject({
    warehouseCode: '002',
    bookLattices: '002-4-1-1',
    addBookLattices: '002-4-1-1',
    deleteBookLattices: '001-2-1-1',
    openPermisType: '',
  })
  await app.isAt('pagesmanagement/smartLock/lockDetail')
  await app.loseAnswer('cleanWareHouseCode')
  for (const text of ['更多', '删除', '确定']) await app.tap(text)
  await app.isAt(list)
  await expect(app.screen.getByText(spare.serialNumber)).toBeHidden()
  expect(server.db.lattices.filter(({ smartLockId }) => smartLockId === spare.id)).toEqual([])

  await app.tap('生成安装图')
  await expect(app.screen.getByRole('img', { name: '安装图' })).toBeVisible()
  const saved = app.page.waitForEvent('download')
  await app.tap('保存至相册')
  expect((await saved).suggestedFilename()).toMatch(/\.png$/)
})

test("a pavilion's door opens, tells when it does not, and shows its code", async ({ app, server }) => {
  await app.open('/pagesmanagement/smartLock/lockDetail?warehouseCode=001&id=LK001', asKeeper(server.db))
  await app.tap('开门')
  await expect(app.screen.getByText('开锁成功。')).toBeVisible(overBluetooth)
  await app.tap('确定')
  await app.page.getByLabel('卡住柜门 SN20249001').dispatchEvent('click')
  await app.tap('开门')
  await expect(app.screen.getByText('开锁失败')).toBeVisible(overBluetooth)
  await app.tap('确定')
  await app.tap('更多')
  await app.tap('开门二维码')
  await expect(app.screen.getByAltText('开门二维码')).toBeVisible()
})

test("another pavilion's keeper gets no lock's keys", async ({ app }) => {
  await app.open('/pagesmanagement/smartLock/lockDetail?warehouseCode=004&id=lock-001-3-1', {
    as: '13900000002',
  })
  await app.sees('加载失败，请重试')
})
