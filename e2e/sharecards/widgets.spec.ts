import type { Locator, Page } from '@playwright/test'
import { expect, test } from '../fixtures'
import { openApp } from '../screen'

type Point = { x: number; y: number }
type Pointer = Record<'down' | 'move', (at: Point) => Promise<unknown>> & { up(): Promise<unknown> }

async function finger(page: Page): Promise<Pointer> {
  const session = await page.context().newCDPSession(page)
  const touch = (type: 'touchStart' | 'touchMove' | 'touchEnd', ...touchPoints: Point[]) =>
    session.send('Input.dispatchTouchEvent', { type, touchPoints })
  return {
    down: (at) => touch('touchStart', at),
    move: (at) => touch('touchMove', at),
    up: () => touch('touchEnd'),
  }
}

const mouse = ({ mouse }: Page): Pointer => ({
  down: ({ x, y }) => mouse.move(x, y).then(() => mouse.down()),
  move: ({ x, y }) => mouse.move(x, y),
  up: () => mouse.up(),
})

async function middleOf(element: Locator) {
  const { x, y, width, height } = (await element.boundingBox())!
  return { x: x + width / 2, y: y + height / 2 }
}

async function sortBoth(page: Page, pointer: Pointer) {
  async function drag(handles: Locator, from: number, to: number) {
    const [start, end] = [await middleOf(handles.nth(from)), await middleOf(handles.nth(to))]
    await pointer.down(start)
    for (let step = 1; step <= 10; step++) {
      const along = (axis: 'x' | 'y') => start[axis] + ((end[axis] - start[axis]) * step) / 10
      await pointer.move({ x: along('x'), y: along('y') })
      await page.waitForTimeout(30)
    }
    await page.waitForTimeout(600)
    // The floating copy, which stands last, is under the pointer.
    const copy = await middleOf(handles.last())
    expect(Math.hypot(copy.x - end.x, copy.y - end.y)).toBeLessThan(5)
    await pointer.up()
    await page.waitForTimeout(300)
  }

  const pictures = page.locator('[data-pictures]')
  await drag(pictures.locator('li'), 0, 2)
  await expect(pictures.locator('output')).toHaveText('2314567')
  await drag(pictures.locator('li'), 6, 1)
  await expect(pictures.locator('output')).toHaveText('2731456')
  await pictures.getByLabel('删除第1张图片').click()
  await expect(pictures.locator('output')).toHaveText('731456')
  await expect(pictures.locator('img').first()).toHaveAttribute('src', /scene-7$/)

  const books = page.locator('[data-books]')
  await drag(books.locator('[data-handle]'), 0, 2)
  await expect(books.locator('output')).toHaveText('231')
  await books.getByLabel('移除边城').click()
  await expect(books.locator('output')).toHaveText('21')
  await expect(books.locator('h3')).toHaveText([/^外婆/, '红楼梦'])
}

test('pictures and books are sorted with a finger', async ({ app }) => {
  await app.open('playground/widgets')
  await sortBoth(app.page, await finger(app.page))
})

test('pictures and books are sorted with the mouse at a desk', async ({ page, server }) => {
  await page.setViewportSize({ width: 1280, height: 900 })
  await openApp(page, server.origin, 'playground/widgets', {})
  await sortBoth(page, mouse(page))
})

test('a reader finds a chat group and gets its code after a payment', async ({ app, server }) => {
  const orderId = server.db.orderLoans.find(({ userId, status }) => userId === 'U1001' && status === 20)!.id
  await app.open('pagesbookBasket/pages/paySuccess?booktype=0', { as: 'reader', storage: { orderId } })
  await app.tap('去加入')
  const groups = app.screen.getByRole('dialog').getByRole('listitem')
  await expect(groups).toHaveCount(13)
  await groups.last().getByText('加入').tap()
  await expect(app.toast).toHaveText('暂无群二维码')

  const search = app.screen.getByPlaceholder('搜索群聊名称')
  await search.fill(' 园艺 ')
  await search.press('Enter')
  await app.sees('暂无相关群聊')
  await app.tap('关闭')
  await app.tap('去加入')
  await expect(search).toHaveValue('')

  await search.fill(' 亲子 ')
  await search.press('Enter')
  await expect(groups).toHaveText([/亲子共读群/])
  await app.tap('加入')
  await expect(app.page.locator('img[src$="imageId=group-2"]')).toBeVisible()
})
