import { expect, test } from '../../fixtures'
import { asKeeper } from '../keeper'

test('the discount code leads to the membership, and a long press saves its picture', async ({
  app,
  server,
}) => {
  const keeper = asKeeper(server.db, {}, { vipDiscountCode: '668899' })
  await app.open('/pagesmanagement/pages/premierCode?warehouseCode=001', keeper)
  const drawn = app.page.waitForRequest(/generateCode/)
  await app.tap('查看二维码')
  expect(new URL((await drawn).url()).searchParams.get('content')).toBe(
    `${server.origin}/?url=/pagesmy/pages/setUp/memberVip&warehouseCode=001&scene=668899`,
  )
  await app.screen.getByRole('figure').click({ delay: 900 })
  await app.sees('是否保存优享码图片')
  const saved = app.page.waitForEvent('download')
  await app.tap('确定')
  await saved
  await app.sees('保存成功，请从相册选择再分享')
  await expect(app.screen.getByRole('figure')).toBeHidden()
})
