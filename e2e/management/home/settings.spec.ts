import { qrCode } from '../../../server/pictures/qrCode'
import { expect, test, type Phone, type TestServer } from '../../fixtures'
import { answered } from '../../network'
import { giveFile } from '../../steps'
import { asKeeper } from '../keeper'

const settings = 'pagesmanagement/warehouseSetting/warehouseSetting'

async function open(app: Phone, server: TestServer, warehouseCode: string) {
  await app.open(`${settings}?warehouseCode=${warehouseCode}`, asKeeper(server.db, { warehouseCode }))
  return server.db.pavilions.find((one) => one.warehouseCode === warehouseCode)!
}

async function addPhoto(app: Phone) {
  await app.tap('添加照片')
  await giveFile(app, '相册', { name: 'place.png', mimeType: 'image/png', buffer: qrCode('place') })
  await expect(app.toast).toHaveText('上传成功')
}

test('the second tap on a choice opens nothing below it', async ({ app, server }) => {
  await open(app, server, '001')
  await app.tap('取书确认方式')
  const choice = app.screen.getByText('扫码核销确认', { exact: true })
  const { x, y, width, height } = (await choice.boundingBox())!
  const time = await app.page.context().newCDPSession(app.page)
  await choice.tap({ trial: true })
  await time.send('Animation.setPlaybackRate', { playbackRate: 0.1 })
  const tap = () => app.page.touchscreen.tap(x + width / 2, y + height / 2)
  await tap()
  await tap()
  await app.settle()
  await app.isAt(settings)
  await app.sees('扫码核销确认')
})

test('the reader is sent to the pick-up place that the keeper has set', async ({ app, another, server }) => {
  const pavilion = await open(app, server, '003')
  await app.tap('取书确认方式')
  await app.tap('无需确认')
  await expect.poll(() => pavilion.orderFetchType).toBe(1)

  await app.tap('取书点')
  await app.tap('图书所在格子')
  await app.tap('自定义')
  await app.tap('保存')
  await expect(app.toast).toHaveText('请输入取书点')
  await app.fill('请输入', '二楼服务台')
  await addPhoto(app)
  await app.loseAnswer('client/applet/bookWarehouse/updateReturnPosition')
  await app.tap('保存')
  await expect(app.toast).toHaveText('网络异常，请重试')
  await app.tap('保存')
  await app.isAt(settings)
  await app.sees('二楼服务台')

  const order = server.db.orderLoans.find(
    ({ userId, status, warehouseCode }) => userId === 'U1001' && status === 20 && warehouseCode === '003',
  )!
  const reader = await another()
  await reader.open(`pageshome/pages/other/takeTheBook?type=borrow&id=${order.id}&warehouseCode=003`, {
    as: 'reader',
  })
  await reader.sees('二楼服务台', '我已取书')

  await app.tap('取书点')
  await app.tap('删除照片')
  await app.screen.getByRole('button', { name: '确定' }).tap()
  await app.sees('添加照片')
  expect(pavilion).toMatchObject({ borrowPositionImage: '', shareBookPositionImage: 'pavilion-003-return' })
})

test('a change that wasn’t saved is taken back and not sent with the next', async ({ app, server }) => {
  const pavilion = await open(app, server, '001')
  app.expectFault(/bookWarehouse\/update/)
  await app.once('**/bookWarehouse/update', (route) => route.abort())
  const accepts = app.screen.getByRole('switch', { name: '接收共享书' })
  await accepts.tap()
  await expect(app.toast).toHaveText('网络异常，请重试')
  await expect(accepts).toBeChecked()

  const subsidy = app.screen.getByLabel('共享图书补贴')
  await subsidy.fill('-2')
  await subsidy.blur()
  await expect(subsidy).toHaveValue('1.00')
  await subsidy.fill('5.5')
  await subsidy.blur()
  await expect(app.toast).toHaveText('补贴金额最大为5元')
  await expect.poll(() => pavilion).toMatchObject({ shareBookSubsidyAmount: 5, shareVerifyType: 1 })
})

test('printing while entering and the shelf line exclude each other', async ({ app, server }) => {
  Object.assign(server.db.pavilions[0]!, { sharePrintlnType: 2, showLatticeType: 1 })
  const pavilion = await open(app, server, '001')
  const printWhileEntering = async () => {
    await app.tap('共享打签设置')
    await app.tap('边录入边打签')
  }
  await printWhileEntering()
  await expect(app.toast).toHaveText('边录入边打签时，标签显示书架不可开启')
  await app.sees('录入完统一打签')

  await app.tap('标签自定义')
  await app.tap('不显示')
  await app.fill('请输入标签名称', '泉城书阁')
  await app.tap('保存')
  await expect(app.screen.getByRole('dialog')).toHaveCount(0)
  await printWhileEntering()
  await expect
    .poll(() => pavilion)
    .toMatchObject({ sharePrintlnType: 2, showLatticeType: 2, latticeName: '泉城书阁' })
})

test('returns go to one chosen lattice', async ({ app, server }) => {
  const pavilion = await open(app, server, '002')
  await app.tap('还书放置点')
  await app.tap('书篮')
  await app.tap('指定格子')
  await app.tap('书架格子')
  await app.screen.getByRole('radio', { name: '2' }).tap()
  await app.tap('2-1-1')
  await app.tap('2-1-3')
  await app.tap('确定')
  await app.tap('保存')
  await app.isAt(settings)
  expect(pavilion).toMatchObject({ returnPositionType: 1, returnPositionLattice: '002-2-1-3' })
})

test('the profile: a text, the pictures and the place on the map', async ({ app, server }) => {
  await app.page.context().grantPermissions(['geolocation'])
  const pavilion = await open(app, server, '012')
  await app.tap('书阁信息')
  await app.tap('营业时间')
  await app.isAt('pagesmanagement/warehouseSetting/warehouseUpdate')
  await app.screen.getByRole('textbox').fill('全天开放')
  await app.screen.getByRole('button', { name: '保存' }).dblclick()
  await app.isAt('pagesmanagement/warehouseSetting/warehouseDetail')
  await app.sees('全天开放')

  await addPhoto(app)
  await app.tap('删除照片')
  await expect.poll(() => pavilion.backImage).toMatch(/^pavilion-012-2,pavilion-012-3,[^,]+$/)

  await app.tap('所在地区')
  await app.tap('趵突泉')
  await expect(app.toast).toHaveText('修改成功')
  await app.sees('山东省-济南市-历下区')
  expect(pavilion).toMatchObject({ countyCode: '370102', workTime: '全天开放' })
  expect(pavilion.address).not.toMatch(/山东省|济南市|历下区/)

  const dongguan = { province: '广东省', city: '东莞市', district: null, adcode: '441900' }
  await app.once(/reverseGeocode/, answered(dongguan))
  await app.tap('所在地区')
  await app.tap('趵突泉')
  await expect.poll(() => pavilion).toMatchObject({ city: '东莞市', county: '' })
})
