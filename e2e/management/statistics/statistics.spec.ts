import { expect, test } from '../../fixtures'
import { asKeeper } from '../keeper'

test('the statistics of a custom range count its whole days', async ({ app, server }) => {
  await app.page.clock.setSystemTime('2025-03-20T12:00:00')
  const shares = server.db.bookShares.filter(({ warehouseId }) => warehouseId === '001')
  const moments = ['02-09 23:59:59', '02-10 00:00:00', '03-05 23:59:59', '03-06 00:00:00']
  for (const [index, moment] of moments.entries())
    Object.assign(shares[index]!, { createTime: `2025-${moment}`, shareBookNo: 2 ** index })
  await app.open('/pagesmanagement/pages/operationalData?warehouseCode=001', asKeeper(server.db))
  const total = app.screen.getByLabel('合计')
  await expect(total).toHaveText('2025-03-01～2025-03-20 共12本')

  await app.tap('自定义')
  await expect(total).toHaveText('2025-03-20～2025-03-20 共--本')
  await app.tap('关闭')
  await expect(total).toHaveText('2025-03-01～2025-03-20 共12本')

  await app.tap('自定义')
  await app.screen.locator('.van-calendar .van-icon-arrow-left').tap()
  await app.tap('10')
  await app.screen.locator('.van-calendar .van-icon-arrow').tap()
  await app.tap('5')
  await app.tap('确定')
  await expect(total).toHaveText('2025-02-10～2025-03-05 共6本')
  await app.sees(shares[1]!.id, shares[2]!.id)

  const loans = app.page.waitForRequest(/queryLoan/)
  await app.tap('借阅')
  const asked = new URL((await loans).url()).searchParams
  expect(asked.get('orderTimes')).toBe('2025-02-10 00:00:00_2025-03-05 23:59:59')
  await app.sees('暂无数据~')
})
