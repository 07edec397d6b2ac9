import { expect, test } from '../../fixtures'
import { scan } from '../../steps'
import { asKeeper } from '../keeper'

const list = 'pagesmanagement/monitoring/monitoringList'

test('a camera is added, watched, set up and removed', async ({ app, server }) => {
  const ezviz_token = { accessToken: 'stale', expireTime: Date.now() + 3_600_000 }
  await app.open(`/${list}?warehouseCode=004`, asKeeper(server.db, { warehouseCode: '004' }, { ezviz_token }))
  await app.sees('暂无内容')
  await app.tap('添加设备')
  await scan(app, 'www.cam.test FB1234567 QW&RTY C6', '点击扫码')
  await app.tap('下一步')
  await app.tap('完成添加')
  await expect(app.toast).toHaveText('未检测到设备，请点击上方按钮检查连接')
  await app.tap('检查配网状态')
  await app.sees('设备配网成功，已正常在线')
  await app.loseAnswer('cameraInfo/add')
  await app.screen.getByRole('button', { name: '完成添加' }).dblclick()
  await app.isAt(list)
  expect(server.db.cameraInfos.filter(({ warehouseCode }) => warehouseCode === '004')).toMatchObject([
    { storageSerialNumber: 'FB1234567', verificationCode: 'QW&RTY' },
  ])

  await app.tap('设备序列号：FB1234567')
  const view = app.screen.frameLocator('iframe')
  await expect(view.getByAltText('监控画面')).toBeVisible()
  await app.page.evaluate(() => postMessage('not from the live view'))
  await app.settle()
  await view.getByText('返回').tap()
  await app.isAt(list)

  await app.tap('更多')
  await app.tap('设置')
  const armed = app.screen.getByRole('switch', { name: '视频是否布防' })
  await expect(armed).toBeChecked()
  await expect(app.screen.getByRole('switch', { name: '视频是否加密' })).not.toBeChecked()
  await armed.tap()
  await app.sees('视频已撤防')
  await expect(armed).not.toBeChecked()
  await app.back()

  await app.tap('更多')
  await app.tap('删除')
  await app.sees('确定删除该监控吗？')
  await app.tap('确定')
  await app.sees('删除成功', '暂无内容')
})

test('a camera whose removal got no answer leaves the list', async ({ app, server }) => {
  server.db.cameraInfos.splice(1)
  await app.open(`/${list}?warehouseCode=001`, asKeeper(server.db))
  await app.tap('更多')
  await app.tap('删除')
  await app.loseAnswer('cameraInfo/delete')
  await app.tap('确定')
  await app.sees('暂无内容')
})
