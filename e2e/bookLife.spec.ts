import { fixed } from '../src/foundation/money'
import { expect, test, type Phone } from './fixtures'
import { located } from './screen'
import {
  borrowAt,
  pickPhoto,
  pictureOf,
  press,
  printedLabels,
  scanPicture,
  searchTitle,
  showCode,
} from './steps'

const home = 'pages/index/index'
const managementHome = 'pagesmanagement/pages/managementHome'
const pavilion = '泉城路书阁'
/** Behind a door of the pavilion's cabinet. */
const lattice = '4-1FL'
/** Not in the catalogue, so that everybody meets this one copy. */
const book = { name: '山居笔记', isbn: '9787000000018' }

const realNow = Date.now
test.afterEach(() => void (Date.now = realNow))

/** Moves the clocks of the local server, which runs in this process, and of the phones. */
async function letDaysPass(days: number, phones: Phone[]) {
  Date.now = () => realNow() + days * 86_400_000
  for (const { page } of phones) await page.clock.setSystemTime(Date.now())
}

async function goBackTo(app: Phone, route: string) {
  const top = app.page.locator('[data-top]')
  for (let here; (here = await top.getAttribute('data-route')) !== route;) {
    await app.tap('返回')
    await expect(top).not.toHaveAttribute('data-route', here!)
  }
}

async function openDoor(app: Phone, question: string) {
  await app.sees(lattice)
  await app.tap('一键开门')
  await expect(app.screen.getByText(question)).toBeVisible({ timeout: 30_000 })
  await expect(app.page.getByLabel(`柜门 ${lattice}，开着`)).toBeAttached()
}

async function handIn(sharer: Phone) {
  await sharer.tap('发布')
  await sharer.tap('共享/转卖图书')
  await sharer.tap('我要共享/转卖')
  await sharer.tap('已阅读并同意')
  await sharer.tap('同意并接受')
  await sharer.tap('更改')
  await sharer.tap(pavilion)
  await sharer.screen.getByRole('textbox', { name: '图书本数' }).fill('1')
  await sharer.tap('提交')
  await sharer.tap('确认提交')
  await press(sharer, '我已送达')
  await pickPhoto(sharer)
  await sharer.sees('书阁正在确认您的图书，请耐心等待')
  await goBackTo(sharer, home)
}

/** Gives the label that the printer has made. */
async function checkAndLabel(keeper: Phone, sharersName: string) {
  await keeper.tap('我的')
  await keeper.tap('我的书阁')
  await keeper.tap(pavilion)
  await keeper.screen.getByRole('region', { name: '共享订单' }).getByText(sharersName).tap()
  await press(keeper, '用户送达')
  await keeper.tap('确定')
  await press(keeper, '核验')
  await keeper.tap('知道了')
  await expect(keeper.screen.getByRole('button', { name: '切换', exact: true })).toBeVisible()
  await keeper.tap('扫描书背条码(ISBN)')
  await showCode(keeper, book.isbn)
  await keeper.fill('图书名称', book.name)
  await keeper.fill('作者', '佚名')
  await keeper.fill('出版社', '泉城出版社')
  await keeper.fill('本册定价', '48')
  await press(keeper, '确认')
  await keeper.sees('合格图书录入')
  await press(keeper, '保存')
  const label = await pictureOf(printedLabels(keeper))
  await press(keeper, '提交')
  await press(keeper, '通过')
  return label
}

/** On the page that has reserved a lattice for the book. */
async function moveIntoCabinet(keeper: Phone) {
  await keeper.tap(book.name)
  await keeper.tap('修改书架')
  await keeper.tap(lattice)
  await keeper.tap('确定')
  await expect(keeper.screen.getByRole('tab').first()).toContainText(lattice)
}

async function borrow(reader: Phone) {
  await reader.tap('书名/作者/书阁')
  await searchTitle(reader, book.name)
  await borrowAt(reader, pavilion)
  await reader.tap('提交订单')
  await reader.tap('立即支付')
  await reader.tap('去取书')
  await openDoor(reader, '请确认1本图书已全部拿到')
  await reader.tap('确认')
  await reader.isAt('pageshome/pages/bookDetails')
  await goBackTo(reader, home)
}

async function bringBack(reader: Phone) {
  await reader.tap(`《${book.name}》`)
  await reader.tap('我要还书')
  await openDoor(reader, '请确认图书已全部放入')
  await reader.tap('确定')
  await pickPhoto(reader)
  await reader.tap('我知道了')
  await reader.sees('待核验')
}

test('one book is shared, lent, returned and fetched back', async ({ another, server }) => {
  test.slow()
  const { db } = server
  const [sharer, keeper, reader] = await Promise.all([another(), another(), another()])
  await sharer.page.context().grantPermissions(located.permissions)
  await sharer.page.context().setGeolocation(located.geolocation)
  await Promise.all([
    // 石榴 shares, 知夏 reads.
    sharer.open(home, { as: '13800000009' }),
    keeper.open(home, { as: 'keeper' }),
    reader.open(home, { as: '13800000008' }),
  ])

  await test.step('the sharer hands it in', () => handIn(sharer))
  const share = db.bookShares.at(-1)!

  const label = await test.step('the keeper checks and labels it', () => checkAndLabel(keeper, '石榴'))

  await test.step('the keeper shelves it', async () => {
    await press(keeper, '上架')
    await keeper.sees('共1本，包含1个订单')
    await moveIntoCabinet(keeper)
    await keeper.tap('完成')
    await keeper.tap('确定')
    await keeper.isAt(managementHome)
  })
  const copy = db.copies.find(({ shareId }) => shareId === share.id)!
  expect(copy).toMatchObject({ status: 1, latticeId: `001-${lattice}`, shareUserId: 'U1009' })

  await test.step('the reader finds it and takes it from the cabinet', () => borrow(reader))
  const loan = db.orderLoans.at(-1)!

  await test.step('its label tells the keeper that it is lent', async () => {
    await scanPicture(keeper, label)
    await keeper.sees(book.name, '借出', `书架：${lattice}`)
    await goBackTo(keeper, managementHome)
  })

  await test.step('the reader brings it back', () => bringBack(reader))

  await test.step('the keeper checks it and shelves it again', async () => {
    await keeper.tap('借阅订单')
    await keeper.tap('还书中')
    await keeper.tap(`单号：${loan.id}`)
    await press(keeper, '核验')
    await press(keeper, '提交')
    await press(keeper, '确认')
    await keeper.sees(`借出前书架 ${lattice}`)
    await moveIntoCabinet(keeper)
    await press(keeper, '完成')
    await keeper.isAt('pagesmanagement/returnBook/ReturnBookDetail')
    await goBackTo(keeper, managementHome)
  })
  expect([loan.status, copy.status]).toEqual([13, 1])

  await test.step('the sharer sees the income', async () => {
    await sharer.tap('我的')
    await sharer.tap('余额')
    await sharer.tap('明细')
    const { amount } = db.ledger.find(({ orderId, kind }) => orderId === loan.id && kind === 'share')!
    await sharer.sees('共享收入', `+${fixed(amount)}`)
    await goBackTo(sharer, home)
    await sharer.sees(`他人借阅《${book.name}》成功，48享豆已到账！`)
    await sharer.tap('我知道了')
  })

  await test.step('after a year the sharer fetches it back', async () => {
    await letDaysPass(366, [sharer, keeper])
    await sharer.tap('我的共享')
    await sharer.tap(book.name)
    await sharer.sees('累计分享1次', '知夏')
    await press(sharer, '取回')
    await sharer.tap('知道了')
    await sharer.sees('共1本')
    await press(sharer, '取回')
    await sharer.tap('提交取回')
    await sharer.tap('确定提交')
    await scanPicture(keeper, await pictureOf(sharer.screen.getByAltText('核销码')))
    await keeper.sees('核销成功', book.name)
    await sharer.sees('已核销', lattice)
    await sharer.tap('确认取回')
    await press(sharer, '确定')
    await sharer.sees('已完成')
  })
  expect([copy.status, share.status]).toEqual([3, 10])
})
