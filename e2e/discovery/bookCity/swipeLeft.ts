import type { Locator } from '@playwright/test'
import type { Phone } from '../../fixtures'

export async function swipeLeft(app: Phone, row: Locator) {
  const { y, height } = (await row.boundingBox())!
  const finger = await app.page.context().newCDPSession(app.page)
  const at = (x: number) => [{ x, y: y + height / 2 }]
  await finger.send('Input.dispatchTouchEvent', { type: 'touchStart', touchPoints: at(280) })
  for (const x of [240, 200, 160])
    await finger.send('Input.dispatchTouchEvent', { type: 'touchMove', touchPoints: at(x) })
  await finger.send('Input.dispatchTouchEvent', { type: 'touchEnd', touchPoints: [] })
}
