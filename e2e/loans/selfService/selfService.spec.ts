import { expect, test } from '../../fixtures'

const landing = 'pagesmy/pages/deposit/selfhelp'

test('an open door is left to the mini-program, and the pavilion’s books are at hand', async ({ app }) => {
  // Without a region the finder would go on to choose one.
  const storage = { organizeId: 'O1', cityName: { id: '370102', name: '历下区' } }
  await app.open(`${landing}?scene=006&warehouseCode=001`, { as: 'reader', storage })
  await app.tap('一键开门')
  await expect(app.toast).toHaveText('请前往Pagora小程序进行开门流程')
  expect(await app.page.evaluate(() => localStorage.organizeId)).toBeUndefined()
  await app.tap('查找图书')
  await expect(app.page).toHaveURL(/findBooks\?code=001$/)
})

test('a stranger at a members-only pavilion has to join first', async ({ app }) => {
  await app.open(`${landing}?scene=008`, { as: '13800000012' })
  await app.sees('申请加入')
})

for (const [who, as, target] of [
  ['somebody without a membership', 'reader', 'memberVip'],
  ['a former member', '13800000006', 'memberMyVip'],
] as const)
  test(`a door for members leads ${who} to ${target}`, async ({ app }) => {
    await app.open(`${landing}?scene=006`, { as })
    await app.tap('开通会员')
    await app.isAt(`pagesmy/pages/setUp/${target}`)
  })

test('a door that stays shut: the order is cancelled, past the take page', async ({ app, server }) => {
  const loan = server.db.orderLoans.findLast(({ userId, status }) => userId === 'U1001' && status === 20)!
  const slip = 'pageshome/pages/other/loanSlipDetails'
  await app.open(`${slip}?id=${loan.id}`, { as: 'reader' })
  await app.screen.getByRole('button', { name: /取书$/ }).tap()
  await app.tap('遇到问题？')
  await app.isAt('pageshome/pages/other/encounterProblem')
  await app.screen.getByRole('button', { name: '取消订单' }).tap()
  await app.tap('书柜门无法开启。')
  await app.screen.getByRole('dialog').getByRole('button', { name: '取消订单' }).tap()
  await app.isAt(slip)
  expect(loan).toMatchObject({ status: 11, remark: '书柜门无法开启。' })
})
