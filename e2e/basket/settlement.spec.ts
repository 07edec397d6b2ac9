import { titleNamed } from '../../server/records/titles'
import { financeOf } from '../../server/records/users'
import { expect, test, type Phone, type TestServer } from '../fixtures'

const page = 'pagesbookBasket/pages/settlement'
const result = 'pagesbookBasket/pages/paySuccess'

/** Opens the checkout of a book as the pages before it do. */
async function checkOut(app: Phone, server: TestServer, name: string) {
  const { contentIntroduction: _text, ...title } = titleNamed(server.db, name)
  const copy = server.db.copies.find(({ categoryId, status }) => categoryId === title.id && status === 1)!
  Object.assign(copy, { warehouseId: '001', shareBookFreeType: 1, secondHandFineness: 2 })
  const settlementNew = [{ warehouse: '泉城路书阁', warehouseCode: '001', list: [title] }]
  const settlement = { bookList: [title], day: 30, booktype: 0 }
  await app.open(page, { as: 'reader', storage: { settlement, settlementNew } })
}

const ordersOf = ({ db }: TestServer, name: string) =>
  db.loanOrderItems
    .filter(({ categoryName }) => categoryName === name)
    .map(({ loanOrderId }) => db.orderLoans.find(({ id }) => id === loanOrderId)!)
    .filter(({ userId }) => userId === 'U1001')

const balance = ({ db }: TestServer) => {
  const { remaining, donation } = financeOf(db, 'U1001')
  return Math.round((remaining + donation) * 100) / 100
}

test('a reader chooses the days, pays from the balance and goes to fetch the book', async ({
  app,
  server,
}) => {
  await checkOut(app, server, '西游记')
  const before = { balance: balance(server), orders: ordersOf(server, '西游记').length }
  await app.sees('泉城路书阁', '需缴纳')
  const total = app.screen.getByText('合计')
  const month = await total.innerText()
  await app.tap('1天')
  await expect(total).not.toHaveText(month)
  await app.fill('联系电话', '12345678901')
  await app.tap('提交订单')
  await expect(app.toast).toHaveText('请填写11位正确的手机号')

  await app.fill('联系电话', '13800000001')
  const price = Number((await total.innerText()).replace(/[^\d.]/g, ''))
  await app.tap('提交订单')
  await app.tap('立即支付')
  await app.isAt(result)
  await app.sees('支付成功')
  const orders = ordersOf(server, '西游记')
  expect(orders.length).toBe(before.orders + 1)
  expect(orders.at(-1)).toMatchObject({ status: 20, time: 1, addressPhone: '13800000001' })
  expect(balance(server)).toBeCloseTo(before.balance - price)
})

test('a payment that was cancelled in WeChat is continued, not ordered anew', async ({ app, server }) => {
  await checkOut(app, server, '聊斋志异')
  const before = ordersOf(server, '聊斋志异').length
  const payByWechat = async () => {
    await app.tap('提交订单')
    for (const part of ['借阅费', '押金']) {
      await app.screen.getByRole('dialog').getByRole('button', { name: part }).tap()
      await app.screen.getByRole('radio', { name: '微信支付' }).tap()
    }
    await app.tap('立即支付')
  }
  await payByWechat()
  await app.tap('取消支付')
  await app.isAt(result)
  await app.sees('待支付')

  await checkOut(app, server, '聊斋志异')
  await payByWechat()
  await app.tap('确认支付')
  await app.isAt(result)
  await app.sees('支付成功')
  const orders = ordersOf(server, '聊斋志异')
  expect(orders.length).toBe(before + 1)
  expect(orders.at(-1)!.status).toBe(20)
})

test('what the phone has not heard is neither ordered nor paid twice', async ({ app, server }) => {
  await checkOut(app, server, '儒林外史')
  const before = { balance: balance(server), orders: ordersOf(server, '儒林外史').length }
  await app.loseAnswer('orderLoan/add')
  await app.tap('提交订单')
  await app.sees('立即支付')

  await app.loseAnswer('orderLoan/payOrder')
  await app.tap('立即支付')
  await app.isAt(result)
  await app.sees('支付成功')
  const orders = ordersOf(server, '儒林外史')
  expect(orders.length).toBe(before.orders + 1)
  const { loanActualFee, depositFee } = orders.at(-1)!
  expect(balance(server)).toBeCloseTo(before.balance - loanActualFee - depositFee)
})
