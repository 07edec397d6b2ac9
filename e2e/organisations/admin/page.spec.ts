import { qrCode } from '../../../server/pictures/qrCode'
import { expect, test, type Phone } from '../../fixtures'
import { hold } from '../../network'
import { asKeeper } from '../../management/keeper'
import { button, giveFile } from '../../steps'

async function upload(app: Phone, control: string) {
  await app.tap(control)
  await giveFile(app, '从相册里选择', { name: 'picture.png', mimeType: 'image/png', buffer: qrCode(control) })
}

async function saveAndEnable(app: Phone, title: string) {
  await app.tap('保存')
  await app.isAt('pagesSetting/pages/organizationContentList')
  await app.tap(title)
  await app.screen.getByRole('button', { name: '启用', exact: true }).tap()
  await expect(app.screen.getByRole('radio', { name: title })).toContainText('状态：启用')
}

test('a banner and an article are published and seen on the exclusive page', async ({
  app,
  another,
  server,
}) => {
  await app.open('/pagesmanagement/pages/managementHome', asKeeper(server.db, { warehouseCode: '004' }))
  await app.tap('组织主页管理')
  await app.isAt('pagesSetting/pages/organizationHomeDetail')

  await app.tap('轮播图设置')
  await app.tap('新增')
  await app.fill('请输入标题', '冬日共读')
  await app.tap('保存')
  await expect(app.toast).toHaveText('请上传图片')
  await upload(app, '上传图片')
  await app.sees('重新选择图片')
  await app.fill('不跳转时留空', 'https://example.com')
  await app.tap('跳转类型')
  await app.tap('内链')
  await expect(app.screen.getByPlaceholder('用户端页面路径')).toHaveValue('')
  await app.loseAnswer('organizeBanner/add')
  await app.tap('保存')
  await expect(app.toast).toHaveText('网络异常，请重试')
  await saveAndEnable(app, '冬日共读')
  await app.tap('暑期阅读计划')
  await app.tap('删除')
  await app.sees('确定删除“暑期阅读计划”？删除后无法恢复。')
  await app.tap('确定')
  await app.sees('共4条')
  await app.tap('返回')

  await app.tap('文化展示')
  await app.tap('新增')
  await app.fill('请输入标题', '围炉夜读')
  await upload(app, '上传图片')
  await app.sees('重新选择图片')
  await app.fill('请输入摘要', '冬至那天的读书会')
  await app.tap('正文')
  await app.tap('加粗')
  await app.tap('居中')
  await app.page.keyboard.insertText('炉火正旺')
  const release = await hold(app, /image\/upload/)
  await upload(app, '插入图片')
  // Saved now, the article would lack the picture.
  await expect(button(app, '保存')).toBeDisabled()
  release()
  await expect(app.screen.locator('.article-editor img[src]')).toBeVisible()
  await app.tap('返回')
  await app.tap('继续填写')
  await saveAndEnable(app, '围炉夜读')

  const reader = await another()
  await reader.open('/pageshome/pages/organize/home?id=O001', { as: 'reader' })
  const { imageId } = server.db.organizeBanners.find(({ title }) => title === '冬日共读')!
  await expect(reader.screen.locator(`img[src$="${imageId}"]`).first()).toBeVisible()
  await reader.tap('围炉夜读')
  const text = reader.screen.locator('strong', { hasText: '炉火正旺' })
  await expect(text).toHaveCSS('text-align', 'center')
  await expect(text.locator('..').locator('img')).toBeVisible()
})

test("a page's names and pavilions are changed, and a refused save keeps the form", async ({
  app,
  server,
}) => {
  const page = server.db.organizePages[0]!
  server.db.pavilions.find(({ warehouseCode }) => warehouseCode === '002')!.ownerId = 'O004'
  // The only page that the keeper may edit is another organisation's, so it has to be chosen.
  await app.open('/pagesmy/pages/other/newOrganizationHome?id=O004', { as: 'keeper' })
  await app.tap('组织主页')
  await app.settle()
  await app.isAt('pagesSetting/pages/organizationHome')
  await app.tap(page.organizeName)
  await app.tap('展示名称：泉城读书')
  await app.fill('用于走进、书香地图和首页蓝色标签', '  ')
  await app.loseAnswer('organizePage/update')
  await app.tap('保存')
  await expect(app.toast).toHaveText('网络异常，请重试')
  await app.tap('保存')
  await app.sees('展示名称：泉城读书联盟')

  await app.tap('辖区书阁')
  await app.screen.getByRole('checkbox', { name: '002 已关联，当前不可用' }).tap()
  await app.sees('已选 3 个')
  await app.tap('确定')
  await app.sees('3个')
  expect(page).toMatchObject({ displayName: '', warehouseCodes: ['001', '003', '006'] })
})
