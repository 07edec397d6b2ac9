import { daysFromNow } from '../../../server/framework/time'
import { sharedBy } from '../../../server/sharing/sharedCopies'
import { expect, test, type Phone, type TestServer } from '../../fixtures'
import { button, scan } from '../../steps'

const details = 'pagesshare/pages/shareOrderRetrieveDetails'

/** Leaves the reader one retrievable copy in each of the pavilions. */
function retrievable({ db }: TestServer, ...pavilions: string[]) {
  const own = sharedBy(db, 'U1001').filter(({ status }) => status === 1)
  for (const copy of own) copy.shareTime = daysFromNow(-10)
  return pavilions.map((warehouseId, place) =>
    Object.assign(own[place]!, {
      warehouseId,
      latticeId: `${warehouseId}-9-3-7`,
      shareTime: daysFromNow(-400),
    }),
  )
}

const setVisibility = (app: Phone, state: DocumentVisibilityState) =>
  app.page.evaluate((value) => {
    Object.defineProperty(document, 'visibilityState', { value, configurable: true })
    Object.defineProperty(document, 'hidden', { value: value === 'hidden', configurable: true })
    document.dispatchEvent(new Event('visibilitychange'))
  }, state)

test('a copy is retrieved with a code that is scanned while the app is hidden', async ({
  app,
  another,
  server,
}) => {
  const { db } = server
  const [copy] = retrievable(server, '001', '002')
  await app.open(`pagesshare/pages/bookDetails?from=1&cactive=0&id=${copy!.id}`, {
    as: 'reader',
    // The keeper has looked at another order, which still waits.
    storage: { scannedRetrievals: [db.orderReturns[0]!.id] },
  })
  await button(app, '取回').tap()
  await app.tap('知道了')
  await app.sees('共1本')
  await button(app, '取回').tap()
  // The copy is no longer offered, so nothing but this page leads to its order.
  await app.loseAnswer('orderReturn/addOrder')
  await app.tap('提交取回')
  await app.tap('确定提交')
  await app.isAt(details)
  await app.sees('请您在29天内取回', '取消订单')
  await expect(app.screen.getByAltText('核销码')).toBeVisible()
  await expect(app.screen.getByText('9-3-7')).toHaveCount(0)
  await app.tap('确认取回')
  await expect(app.toast).toHaveText('请先核销二维码')

  await setVisibility(app, 'hidden')
  const keeper = await another()
  await keeper.open('pages/index/index', { as: 'keeper' })
  await scan(keeper, `orderType=3&isRetrieve=1&encryptionData=${db.savedCodes.at(-1)!.id}`)
  await keeper.sees('核销成功', '9-3-7')
  await expect(app.screen.getByText('已核销')).toHaveCount(0)
  await setVisibility(app, 'visible')

  await app.sees('已核销')
  await app.page.reload()
  await app.sees('已核销', '9-3-7', copy!.id.slice(-5))
  await expect(button(app, '取消订单')).toHaveCount(0)
  await app.loseAnswer('userConfirmOrderSelfTakeFinish*')
  await app.tap('确认取回')
  await button(app, '确定').tap()
  await expect(app.toast).toHaveText('取回成功')
  await app.sees('已完成', '9-3-7')
  expect(copy!.status).toBe(3)
})

test('a copy that was shared lately is told from when it can be fetched', async ({ app, server }) => {
  const copy = Object.assign(retrievable(server, '001', '002')[0]!, { shareTime: '2999-01-31 10:00:00' })
  await app.open(`pagesshare/pages/bookDetails?from=1&cactive=0&id=${copy.id}`, {
    as: 'reader',
    storage: { retrievalRuleDialog: true },
  })
  await button(app, '取回').tap()
  await app.sees('您刚才选择的图书共享未满一年，3000年1月31日起可取回', '共0本')
})

test('copies of two pavilions make two orders, and a cancelled one frees its copy', async ({
  app,
  server,
}) => {
  const copies = retrievable(server, '001', '002', '003')
  const before = server.db.orderReturns.length
  await app.open('pagesshare/pages/shareOrderRetrieve', {
    as: 'reader',
    storage: { retrievalRuleDialog: true },
  })
  await app.tap('全选')
  await button(app, '取回').tap()
  await app.sees('取书书阁（3）')
  await app.screen.getByRole('button', { name: '删除' }).last().tap()
  await app.fill('请输入联系电话', '12800000000')
  await app.tap('提交取回')
  await expect(app.toast).toHaveText('请输入正确的联系电话')
  await app.fill('请输入联系电话', '13900000000')
  await app.tap('提交取回')
  await app.tap('确定提交')
  await app.sees('我要取回')
  const orders = server.db.orderReturns.slice(before)
  expect(orders.map(({ contactPhone }) => contactPhone)).toEqual(['13900000000', '13900000000'])

  await app.screen.getByText(orders[0]!.id).tap()
  await app.loseAnswer('orderReturn/cancel*')
  await app.tap('取消订单')
  await button(app, '确定').tap()
  await app.sees('已取消')
  await expect(app.screen.getByText('图书位置')).toHaveCount(0)
  expect(copies.map(({ status }) => status).sort()).toEqual([1, 1, 2])
})

test('an order that runs out on the screen is read again', async ({ app, server }) => {
  const order = server.db.orderReturns[0]!
  await app.open(`${details}?id=${order.id}`, { as: 'reader' })
  order.orderTime = daysFromNow(8 / 86_400 - 30)
  await app.page.reload()
  await app.sees(/请您在00:00:0\d内取回/)
  await expect(app.screen.getByText('已完成')).toBeVisible({ timeout: 15_000 })
})
