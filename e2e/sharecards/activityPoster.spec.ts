import { readFile } from 'node:fs/promises'
import { createCanvas, loadImage } from '@napi-rs/canvas'
import decodeQR from 'qr/decode.js'
import { expect, test, type Phone } from '../fixtures'

async function share(app: Phone, activity: object) {
  const query = encodeURIComponent(JSON.stringify(activity))
  await app.open(`playground/activityPoster?activity=${query}`, { as: 'reader' })
  await app.tap('分享')
}

async function save(app: Phone) {
  const saving = app.page.waitForEvent('download')
  await app.tap('保存到相册')
  const file = await saving
  await expect(app.toast).toHaveText('图片保存成功')
  await expect(app.screen.getByText('分享到微信')).toBeHidden()
  return { name: file.suggestedFilename(), picture: await loadImage(await readFile(await file.path())) }
}

test('the code on a saved poster leads to its activity and names the inviter', async ({ app, server }) => {
  const activity = server.db.activities.find(({ registrationForm }) => registrationForm === 2)!
  await share(app, activity)
  const { name, picture } = await save(app)
  expect(name).toMatch(/\.jpg$/)

  const foot = createCanvas(picture.width, picture.width).getContext('2d')
  foot.drawImage(picture, 0, picture.width - picture.height)
  const [page, scene] = decodeQR(foot.getImageData(0, 0, picture.width, picture.width)).split('?scene=')
  expect(page).toBe('pagesActivity/pages/activeDetail')
  const { params } = server.db.savedCodes.find(({ id }) => id === scene)!.data
  expect(JSON.parse(String(params))).toEqual({ activityId: activity.id, inviterUserId: 'U1001' })
})

test('a missing picture stops the poster', async ({ app, server }) => {
  app.expectFault(/imageId=lost/)
  await share(app, { ...server.db.activities[0], promotionImage: 'scene-1,lost' })
  await expect(app.toast).toHaveText('资源加载失败，请重试')
  await expect(app.screen.getByText('保存到相册')).toBeHidden()
})

test('a missing picture only leaves a gap in the summary', async ({ app }) => {
  app.expectFault(/imageId=lost/)
  const summaryContent = [{ type: 'image', value: 'lost' }]
  await share(app, { id: 1, summaryStatus: '2', summaryContent, activityTimeShow: '周六', address: '书阁' })
  const { name, picture } = await save(app)
  expect(name).toMatch(/\.png$/)
  expect((picture.height * 375) / picture.width).toBeCloseTo(294.4, 0)
})

test('a summary that cannot be drawn is given up after three more tries', async ({ app }) => {
  await app.page.addInitScript(() => {
    CanvasRenderingContext2D.prototype.fillText = () => {
      throw new Error('Out of memory')
    }
  })
  await share(app, { id: 1, summaryStatus: 2, summaryContent: '老地方见' })
  await expect(app.toast).toHaveText('绘制失败，正在重试...')
  await expect(app.toast).toHaveText('绘制失败，请检查网络后重试', { timeout: 15_000 })
})
