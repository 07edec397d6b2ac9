import { qrCode } from '../../server/pictures/qrCode'
import { expect, test } from '../fixtures'

test('the scanner can be closed while it reads a picture', async ({ app }) => {
  await app.open('pages/index/index', { as: 'reader' })
  await app.tap('扫一扫')
  const panel = app.page.getByRole('dialog', { name: '扫一扫' })
  await panel.evaluate((dialog) =>
    dialog.addEventListener('change', () => dialog.querySelector('button')!.click()),
  )
  const reading = app.page.waitForEvent('request', (request) => request.url().startsWith('blob:'))
  await panel
    .locator('input[type=file]')
    .setInputFiles({ name: 'code.png', mimeType: 'image/png', buffer: qrCode('9787020002207') })
  await expect(panel).toHaveCount(0)
  await reading
  await expect(app.page.locator('[id^=desk-image]')).toHaveCount(0)
  await app.isAt('pages/index/index')
})
