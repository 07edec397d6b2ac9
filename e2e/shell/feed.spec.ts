import { expect, test, type Phone } from '../fixtures'

const shell = '/pages/index/index'
const storage = { cityName: { id: '370102', name: '历下区' } }
const cards = (app: Phone) => app.screen.locator('.home-feed article')
const heading = (app: Phone, name: string) => app.screen.getByRole('heading', { name, exact: true })
const scrollBy = (app: Phone, by: number) => app.scroller.evaluate((element, y) => element.scrollBy(0, y), by)
const outlinesInSight = (app: Phone) =>
  app.screen
    .locator('.feed-outline')
    .evaluateAll(
      (all) =>
        all
          .map((one) => one.getBoundingClientRect())
          .filter(({ top, bottom }) => bottom > 0 && top < innerHeight).length,
    )
const feedPage = '**/client/homeWaterfall/query?*'

test('the feed goes on and on, and only the cards near the screen are drawn', async ({ app }) => {
  await app.open(shell, { storage })
  const seen = new Set<string>()
  while (seen.size < 150) {
    const texts = await cards(app).allInnerTexts()
    expect(texts.length).toBeLessThan(40)
    for (const text of texts) seen.add(text)
    await scrollBy(app, 1600)
    await expect.poll(() => outlinesInSight(app), { intervals: [50] }).toBe(0)
  }
  // Every card is as high as what stands in it.
  const cut = await cards(app).evaluateAll(
    (all) => all.filter((card) => card.scrollHeight > card.clientHeight).length,
  )
  expect(cut).toBe(0)
})

test('whoever comes back from a card finds the place again', async ({ app }) => {
  await app.open(shell, { storage })
  await app.tap('图书')
  await expect(cards(app).first()).toContainText('借阅')
  await scrollBy(app, 3000)
  await app.settle()
  await expect.poll(() => outlinesInSight(app)).toBe(0)
  const middle = await cards(app).evaluateAll((all) => {
    const card = all.find((one) => one.getBoundingClientRect().top > 300)!
    return card.querySelector('h3')!.textContent!
  })
  const place = (await heading(app, middle).boundingBox())!
  await heading(app, middle).tap()
  await app.isAt('pageshome/pages/bookDetails')
  await app.back()
  await expect.poll(() => heading(app, middle).boundingBox()).toEqual(place)
})

test('each tab shows its own kind, from the first card', async ({ app, server }) => {
  for (const user of server.db.users) user.userName = `🌷${user.userName}`
  await app.open(shell, { storage })
  await scrollBy(app, 4000)
  await app.tap('活动')
  await expect(cards(app).first()).toContainText(/周[日一二三四五六]/)
  await expect(cards(app).first()).toBeInViewport()
  await app.tap('知圈')
  await app.tap('书评')
  await expect(cards(app).first()).toContainText('推荐')
  await expect(cards(app).first().locator('.feed-person span')).toHaveText('🌷')
  await app.tap('听书')
  await app.screen.getByRole('button', { name: '播放' }).first().tap()
  await expect(app.screen.getByRole('button', { name: '暂停' }).first()).toBeVisible()
  await app.isAt('pages/index/index')
})

test('a page that did not come can be asked for again', async ({ app }) => {
  app.expectFault(/homeWaterfall/)
  await app.page.route(feedPage, (route) => route.abort())
  await app.open(shell, { storage })
  const retry = app.screen.locator('.home-feed').getByRole('button', { name: '重试' })
  await retry.scrollIntoViewIfNeeded()
  await app.settle()
  await app.page.unroute(feedPage)
  await retry.tap()
  await expect(cards(app).first()).toBeVisible()
})

test('on a slow phone a fling leaves no gap, and ends on whole cards', async ({ app }) => {
  await app.open(shell, { storage })
  const devtools = await app.page.context().newCDPSession(app.page)
  await devtools.send('Emulation.setCPUThrottlingRate', { rate: 4 })
  const gaps = await app.scroller.evaluate(async (scroller) => {
    let gaps = 0
    for (let frame = 0; frame < 25; frame++) {
      scroller.scrollTop += 120
      await new Promise(requestAnimationFrame)
      const inSight = [...scroller.querySelectorAll('.feed-card, .feed-outline')].some((card) => {
        const { top, bottom } = card.getBoundingClientRect()
        return bottom > 300 && top < 600
      })
      if (frame > 15 && !inSight) gaps++
    }
    return gaps
  })
  expect(gaps).toBe(0)
  await expect.poll(() => outlinesInSight(app)).toBe(0)
})
