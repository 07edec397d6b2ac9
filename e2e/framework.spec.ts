import { expect, test } from './fixtures'

test('starts', async ({ app }) => {
  await app.open('/playground/page?n=1')
  await app.sees('第1页')
  await expect(app.page.locator('[data-top]')).toHaveCount(1)
})
