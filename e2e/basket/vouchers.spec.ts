import { expect, test, type Phone, type TestServer } from '../fixtures'
import { button, buttonsRested } from '../steps'

/** A title that a pavilion lends, as the book page hands it to the checkout. */
function handOver({ db }: TestServer) {
  const copy = db.copies.find(
    ({ status, warehouseId, shareBookFreeType, secondHandFineness }) =>
      status === 1 && warehouseId === '001' && Number(shareBookFreeType) === 1 && secondHandFineness !== 4,
  )!
  const list = [{ ...db.titles.find(({ id }) => id === copy.categoryId)!, bookItemId: '' }]
  const groups = [{ warehouse: '泉城路书阁', warehouseCode: '001', list }]
  return { settlementNew: groups, settlement: { bookList: list, day: 30 } }
}

const stored = (app: Phone, key: string) => app.page.evaluate((name) => localStorage.getItem(name), key)

test('a coupon and reading cards are chosen for a loan, and given back', async ({ app, server }) => {
  // Nobody is told that there is none while nothing is known, and the cards can be chosen all the same.
  await app.loseAnswer('borrowListAvailableCouponCount')
  await app.loseAnswer('client/card/query*')
  await app.open('pagesbookBasket/pages/settlement', { as: 'reader', storage: handOver(server) })
  await app.sees('阅读卡')
  await expect(app.screen.getByText('暂无可用')).toHaveCount(0)
  await app.tap('阅读卡')
  await app.sees('四季阅读卡')
  await app.back()
  await app.tap('阅读券')
  await expect(app.screen.getByRole('radio', { name: /新人阅读券.*满20元可用/ })).toBeDisabled()
  await app.tap('购买阅读券')
  await app.isAt('pagesmy/pages/other/cardVoucherPay')
  await app.back()
  await app.tap('使用规则')
  await app.sees('2.不与享豆同时使用')
  await app.tap('¥2.00')
  await app.isAt('pagesbookBasket/pages/settlement')
  await app.sees('-¥2.00')
  expect(JSON.parse((await stored(app, 'selectquan'))!)).toMatchObject({ limitSmall: 2 })

  await app.tap('阅读券')
  // Who goes on to buy some right after a choice comes back to a list that still takes one.
  await app.sees('¥2.00')
  for (const control of [app.screen.getByRole('radio', { name: '¥2.00' }), button(app, '购买阅读券')])
    await control.dispatchEvent('click')
  await app.isAt('pagesmy/pages/other/cardVoucherPay')
  await buttonsRested(app)
  await app.back()
  await app.tap('¥2.00')
  await app.isAt('pagesbookBasket/pages/settlement')
  await app.tap('阅读券')
  await app.tap('¥2.00')
  await app.isAt('pagesbookBasket/pages/settlement')
  expect(await stored(app, 'selectquan')).toBeNull()

  await app.tap('阅读卡')
  await app.sees('可使用多张')
  await app.tap('四季阅读卡')
  await app.tap('亲子阅读卡')
  await app.tap('四季阅读卡')
  await app.tap('确定')
  await app.isAt('pagesbookBasket/pages/settlement')
  const card = server.db.cards.find(({ seriesName }) => seriesName === '亲子阅读卡')!
  expect(JSON.parse((await stored(app, 'selectka'))!)).toBe(card.id)
  await app.sees('-¥1.50')
})
