import { expect, test } from '../../../fixtures'
import { asKeeper } from '../../keeper'

test('a scanned ISBN filters until the next tab, an emptied field lists everything, and a reader is called after a question', async ({
  app,
  server: { db },
}) => {
  const copy = db.copies.find(({ id }) => id === db.orderStoreLoans[0]!.bookItemId)!
  const { isbnCode, categoryName } = db.titles.find(({ id }) => id === copy.categoryId)!
  const rows = app.screen.locator('article')
  async function scan(text: string) {
    await app.tap('扫一扫')
    await app.fill('码的内容', text)
    await app.tap('确定')
  }

  await app.open('pagesmanagement/pages/loanRecord?warehouseCode=003', asKeeper(db))
  await scan('97870200022')
  await expect(app.toast).toHaveText('请扫描图书背面条形码')
  await expect(rows).toHaveCount(3)
  await scan(isbnCode.replace('978', '978-'))
  await expect(rows.filter({ hasNotText: categoryName })).toHaveCount(0)
  await app.tap('清除')
  await expect(rows).toHaveCount(3)
  await scan(isbnCode)
  await expect(rows.filter({ hasNotText: categoryName })).toHaveCount(0)
  await app.tap('在借')
  await expect(rows).toHaveText([/在借.*林间/, /在借.*阿远/])

  await rows.getByText('林间').tap()
  await app.sees('请确认是否给用户“林间”拨打电话')
  await app.tap('是')
  await app.sees(db.users[0]!.mobile)
  await app.tap('取消')

  await app.fill('书名、作者', '没有这本书')
  await app.tap('查找')
  await app.sees('暂无数据~')
  await app.fill('书名、作者', '')
  await expect(rows).toHaveCount(2)
})
