import { announce } from '../../../server/shell/basePopMessage'
import { timeText } from '../../../server/framework/time'
import { expect, test } from '../../fixtures'
import { button, lockPhone } from '../../steps'

test('a finished task is told once and shows in the history', async ({ app, server }) => {
  await app.page.clock.install()
  await app.open('/pagesPoints/earnPoints/earnPoints', { as: 'reader' })
  await app.sees(/限时活动：积分翻倍X2，截止\d\d月\d\d日/, '+10（2倍）', '0/3')
  await app.tap('去浏览')
  await app.tap(server.db.products[0]!.productName)
  await expect(app.screen.getByRole('timer')).toBeVisible()
  await app.page.clock.fastForward(25_000)
  await expect.poll(() => server.db.popMessages).toHaveLength(1)
  await expect(app.screen.getByRole('timer')).toBeHidden()

  await app.tap('限时2倍积分活动中，完成任务可多赚1倍')
  await app.sees('浏览商品任务完成!', '恭喜获得10积分，明日可获得更多!')
  await app.tap('去兑换')
  await app.isAt('pages/index/index')
  await app.sees('销量')
  await app.settle()
  await expect(app.screen.getByText('浏览商品任务完成!')).toBeHidden()
  expect(server.db.popMessages).toEqual([])

  await app.open('/pagesPoints/earnPoints/myPoints', { as: 'reader' })
  await app.sees('浏览商品任务完成')
  await app.tap('筛选')
  await app.tap('支出')
  await app.tap('确定')
  await app.sees('-300')
  await expect(app.screen.getByText('浏览商品任务完成')).toBeHidden()
})

test('a daily task waits again the next morning, although no request gets through', async ({
  app,
  server: { db },
}) => {
  db.clockIns.unshift({ ...db.clockIns[0]!, id: 'today', userId: 'U1001', createTime: timeText() })
  for (const taskType of [2, 4])
    db.finishedTasks.push({ userId: 'U1001', taskType, day: timeText().slice(0, 10) })
  await app.page.clock.install()
  await app.open('/pagesPoints/earnPoints/earnPoints', { as: 'reader' })
  await expect(app.screen.getByText('已完成')).toHaveCount(3)
  app.expectFault(/client/)
  await app.page.route('**/client/**', (route) => route.abort())
  await lockPhone(app, 1)
  await expect(button(app, '去打卡')).toBeVisible()
  await expect(button(app, '去发布')).toBeVisible()
  await expect(app.screen.getByText('已完成')).toHaveCount(1)
})

for (const [place, control] of [
  ['its task', '去分享'],
  ['the news of other points', '分享'],
] as const)
  test(`a card shared from ${place} counts at once`, async ({ app, server }) => {
    if (control === '分享')
      announce(server.db, server.db.users[0]!, 6, { description: '打卡成功', pointsValue: 12 })
    await app.open('/pagesPoints/earnPoints/earnPoints', { as: 'reader' })
    await app.tap(control)
    await app.tap('发送')
    await app.sees('分享好友任务完成!')
    await expect(app.screen.getByText('去分享')).toBeHidden()
  })

test('the shell tells of points, and sharing them confirms the message', async ({ app, server }) => {
  announce(server.db, server.db.users[0]!, 6, { description: '打卡成功', pointsValue: 12.5 })
  await app.open('/pages/index/index?state=2', { as: 'reader' })
  await app.sees('恭喜获得12.5积分，明日可获得更多!')
  await app.tap('分享')
  await expect.poll(() => server.db.popMessages).toEqual([])
  await expect(app.page.locator('img[src^="blob:"]')).toBeVisible()
})

test('the tasks lead to the writing pages and to the invitation poster', async ({ app }) => {
  await app.open('/pagesPoints/earnPoints/earnPoints', { as: 'reader' })
  await app.tap('去发布')
  await app.tap('书评')
  await app.isAt('pagesmy/pages/other/bookReviewWrite')
  await app.open('/pagesPoints/earnPoints/earnPoints', { as: 'reader' })
  await app.tap('去邀请')
  await app.isAt('pagesmy/pages/other/recommend')
  expect(decodeURIComponent(app.page.url())).toMatch(/"shareNo":\d+.*"myBookShareTimes":\d+,"money":/)
})

test('a new grade is shown and confirmed; the own grade leads to rules and history', async ({
  app,
  server,
}) => {
  const user = Object.assign(server.db.users[0]!, { point: 600 })
  announce(server.db, user, 1, { level: 8, title: '举人', point: 600, imageId: 'point-grade-3' })
  await app.open('/pagesmy/pages/other/integralGrade', { as: 'reader' })
  await app.tap('关闭')
  await expect.poll(() => server.db.popMessages).toEqual([])
  await expect(app.screen.locator('[data-own-grade]')).toContainText(/举人\s*Lv8\s*600/)
  await app.tap('如何获取积分?')
  await app.sees('知识点赞积分上限：', '50分')
  await app.tap('我知道了')
  await app.tap('积分查询')
  await app.sees(/总积分：\s*600/, '知识被点赞')
})
