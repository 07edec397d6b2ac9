import { displayCode } from '@/foundation/format/latticeCode'
import { daysFromNow } from '../../../server/framework/time'
import { expect, test } from '../../fixtures'
import { allowPosition, lockPhone, says, stored } from '../../steps'

test('the return page takes a pavilion of its group from the picker', async ({ app, server }) => {
  const loan = Object.assign(server.db.orderLoans[0]!, { deadline: daysFromNow(-1.5) })
  const { id, collectType, warehouseCode } = loan
  const picked = server.db.pavilions.find((pavilion) => pavilion.warehouse === '大明湖社区书阁')!
  const lattice = server.db.lattices.findLast((row) => row.warehouseCode === picked.warehouseCode)!
  lattice.smartLockId = server.db.smartLocks[0]!.id
  const { latticeCode } = lattice
  Object.assign(picked, { returnPositionType: 1, returnPositionLattice: latticeCode })
  await app.open(`pagesmy/pages/deposit/returnBookzison?from=jieyue&id=${id}`, {
    as: 'reader',
    storage: {
      returnBookList: { collectType, warehouseCode },
      // At the lending pavilion the reader has opened the doors, and has gone on with the books.
      openedDoors: [`return:${id}`],
      userPosition: { latitude: 36.66, longitude: 117.02 },
    },
  })
  const confirm = app.screen.getByRole('button', { name: '我已放入' })
  await expect(confirm).toBeVisible()
  await app.tap('还至其它书阁')
  await app.sees('奥体中心书阁')
  await expect(app.screen.getByRole('tab')).toHaveCount(0)
  await expect(app.screen.getByText('洪楼广场书阁')).toHaveCount(0)
  await expect(app.screen.getByText(/^\d+\.\d\dkm$/)).toHaveCount(5)
  await app.page.reload()
  // On the way there the phone is put away.
  await allowPosition(app)
  await lockPhone(app)
  await app.sees('0.54km')
  await app.tap('大明湖社区书阁')
  await app.isAt('pagesmy/pages/deposit/returnBookzison')
  // Its keeper looks into the lattice that is set for returns, not into the first one.
  await app.sees('大明湖社区书阁', displayCode(latticeCode), '一键开门')
  // Its door is still closed, and nothing is returned or paid before it was open.
  await expect(confirm).toHaveCount(0)
  await app.screen.getByText(/^还书逾期2天/).tap()
  await says(app, '请先点击开门')

  // On the way there the phone was put away.
  await app.page.reload()
  await app.sees('大明湖社区书阁', displayCode(latticeCode))
})

test('joined pavilions come first, tabs filter, and the finder gets the choice', async ({ app }) => {
  await app.open('pagesmy/pages/other/warehouse?type=findBooks&usergHouseIndex=002', { as: 'reader' })
  const rows = app.screen.getByRole('radio')
  await expect(rows.first()).toContainText('内部')
  await expect(app.screen.getByRole('radio', { checked: true })).toContainText('大明湖社区书阁')
  await app.screen.getByRole('tab', { name: '儿童' }).tap()
  await expect(rows).toHaveText([
    /趵突泉儿童书阁.*图书偏好：青少儿童.*共享补贴：1元\/定价¥60元/,
    /槐荫亲子书阁.*暂无评分/,
  ])
  await rows.last().tap()
  expect(await stored(app, 'warseAddressfind')).toMatchObject({ warehouseCode: '009', index: 1 })
  expect([await stored(app, 'gowarehouse'), await stored(app, 'warseAddress')]).toEqual([1, null])
})

test('a shared link lists every pavilion, and asks for the position that it lacks', async ({ app }) => {
  await app.page.context().clearPermissions()
  await app.open('pagesmy/pages/other/warehouseNew?from=share', { as: 'reader' })
  await app.sees('泉城路书阁', '您当前未授权位置信息')
  await expect(app.page.getByText('正在加载中...')).toBeHidden()
  await app.tap('返回')
  await app.isAt('pages/index/index')
})
