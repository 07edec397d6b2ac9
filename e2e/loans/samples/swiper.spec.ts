import { expect, test } from '../../fixtures'

test('swipes to the left bring four pictures to the front in turn', async ({ app }) => {
  await app.open('pagesmy/pages/deposit/zhuanpicture')
  const front = app.screen.locator('main img').first()
  for (const [move, picture] of [
    [-19, 1],
    [80, 1],
    [-20, 2],
    [-80, 3],
    [-80, 4],
    [-80, 1],
  ] as const) {
    await front.dispatchEvent('pointerdown', { clientX: 200 })
    await front.dispatchEvent('pointerup', { clientX: 200 + move })
    await app.page.waitForTimeout(600)
    await expect(front).toHaveAttribute('src', new RegExp(`scene-${picture}$`))
  }
})
