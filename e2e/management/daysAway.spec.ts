import { expect, test } from '../fixtures'
import { lockPhone } from '../steps'
import { asKeeper } from './keeper'

// On an iPhone these pages stay open over night, while other keepers and couriers work on the same things.

test('a courier is shown what is to be taken this morning', async ({ app, server: { db } }) => {
  await app.page.clock.install()
  await app.open('pagesmanagement/sendBooks/BooksDetails?warehouseCode=006', asKeeper(db))
  await app.screen.locator('article [aria-expanded]').tap()
  const ticked = app.screen.getByRole('checkbox', { name: '配货单' })
  await ticked.tap()
  db.transferOrders.find(({ from }) => from === '006')!.expressStatus = '1'
  await lockPhone(app, 1)
  await app.sees('泉城路书阁')
  await expect(ticked).toBeChecked()
})

test('a save undoes nothing that another keeper has set over night', async ({ app, server: { db } }) => {
  await app.page.clock.install()
  const pavilion = db.pavilions[0]!
  pavilion.shareBookSubsidyAmount = 5
  await app.open('pagesmanagement/warehouseSetting/warehouseSetting?warehouseCode=001', asKeeper(db))
  await app.sees('接收共享书')
  pavilion.shareBookSubsidyAmount = 0
  // The first request after a night often fails.
  app.expectFault(/bookWarehouse/)
  await app.once('**/applet/bookWarehouse/detail*', (route) => route.abort())
  await lockPhone(app, 1)
  await app.screen.getByRole('switch', { name: '接收共享书' }).tap()
  await expect.poll(() => pavilion.shareVerifyType).toBe(0)
  expect(pavilion.shareBookSubsidyAmount).toBe(0)

  const rules = { raw: { mobileVerifyRangeType: '1' }, mobiles: [{ mobile: '13900000011' }] }
  db.pavilionRules['001'] = rules
  await app.open('pagesSetting/pages/warehouseBorrowSettings?warehouseCode=001', asKeeper(db))
  await app.sees('使用书阁手机号名单')
  const mobiles = [...rules.mobiles, { mobile: '13900000022' }]
  db.pavilionRules['001'] = { ...rules, mobiles }
  await lockPhone(app, 1)
  await app.fill('同时在借本数', '7')
  await app.tap('保存')
  await expect(app.toast).toHaveText('保存成功')
  expect(db.pavilionRules['001']).toMatchObject({ raw: { maxBorrowBookNum: 7 }, mobiles })
})

test('a ranking of this month is one of this month', async ({ app }) => {
  await app.page.clock.install({ time: new Date(2027, 0, 31, 12) })
  const storage = { organizeId: 'O011' }
  await app.open('pagesmy/pages/other/organizationBorrowing?id=O011', { as: 'reader', storage })
  await app.sees('2027-01-01 至 2027-01-31')
  await lockPhone(app, 1)
  await app.sees('2027-02-01 至 2027-02-01')
})
