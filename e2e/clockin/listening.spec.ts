import { expect, test, type Phone } from '../fixtures'
import { sentTo } from '../network'

const seekBar = (app: Phone) => app.screen.getByRole('slider', { name: '播放进度' })
const miniPlayer = (app: Phone) => app.screen.getByRole('complementary', { name: '正在收听' })
const secondsPlayed = async (app: Phone) => Number(await seekBar(app).getAttribute('aria-valuenow'))

/** Moves the pointer to a share of the seek bar's width. */
async function pointAt(app: Phone, share: number) {
  const { x, y, width, height } = (await seekBar(app).boundingBox())!
  await app.page.mouse.move(x + width * share, y + height / 2)
}

test('a recording is played, sought, and followed by the next while browsing', async ({ app, server }) => {
  const { audioDuration } = server.db.recordings[9]!
  const cityName = { id: '370102', name: '历下区' }
  const storage = { cityName, userPosition: { latitude: 36.6659, longitude: 117.03 } }
  await app.open('/pages/index/index', { as: 'reader', storage })
  await app.tap('5分钟听书')
  await app.fill('搜索书名、作者', '昆虫')
  await app.page.keyboard.press('Enter')
  await expect(app.screen.locator('article')).toHaveCount(1)
  await app.tap('播放昆虫记')
  await miniPlayer(app).getByText('昆虫记').tap()
  await expect(app.screen.getByLabel('暂停')).toBeVisible()

  await pointAt(app, 0.2)
  await app.page.mouse.down()
  await pointAt(app, 0.5)
  expect(Math.abs((await secondsPlayed(app)) - audioDuration / 2)).toBeLessThan(2)
  await app.page.mouse.up()
  await app.tap('倍速')
  // The track's stops lie right above their labels, and a tap on one closes the sheet as well.
  const label = app.screen.getByRole('button', { name: '0.8X', exact: true })
  await label.hover()
  const { x, y, width } = (await label.boundingBox())!
  await app.page.touchscreen.tap(x + width / 2, y - 20)
  await expect(label).toBeHidden()
  await app.tap('倍速')
  await app.tap('1.5X')

  // The next recording begins behind the book lists, which were opened for this one.
  await app.tap('加入书单')
  await app.sees('今年想读完的书')
  for (let seconds = 0; seconds < audioDuration; seconds += 15)
    await app.screen.getByLabel('播放进度').dispatchEvent('keydown', { key: 'ArrowRight' })
  await app.sees('飞鸟集')
  await app.tap('今年想读完的书')
  await expect(app.toast).toContainText('该图书已在书单中')
  await app.tap('取消')
  await app.tap('播放列表')
  await app.tap('播放历史')
  await app.sees('昆虫记')
  await app.tap('书单列表')
  await app.tap('昆虫记')
  await expect(app.screen.getByLabel('暂停')).toBeVisible()
  await app.sees('1.5X')

  // Paused just before the end, so that it ends under the shell's mini player.
  await app.tap('暂停')
  await pointAt(app, 0.995)
  await app.page.mouse.down()
  await app.page.mouse.up()
  await app.back()
  await app.isAt('pagesListening/listeningList')
  await app.back()
  await app.isAt('pages/index/index')
  await miniPlayer(app).getByLabel('播放', { exact: true }).tap()
  await expect(miniPlayer(app)).toContainText('飞鸟集')

  // On the book's own page nothing follows the ending, so the next recording starts when the tabs show again.
  await miniPlayer(app).getByText('飞鸟集').tap()
  await app.screen.getByRole('heading', { name: '飞鸟集' }).tap()
  await app.isAt('pageshome/pages/bookDetails')
  await app.tap('倍速')
  await app.tap('2.0X')
  await seekBar(app).scrollIntoViewIfNeeded()
  await pointAt(app, 0.995)
  await app.page.mouse.down()
  await app.page.mouse.up()
  await expect(seekBar(app)).toHaveAttribute('aria-valuenow', '0')
  await app.back()
  await app.sees('2.0X')
  await app.back()
  await app.isAt('pages/index/index')
  await expect(miniPlayer(app).getByLabel('暂停')).toBeVisible()
  await expect(miniPlayer(app)).not.toContainText('飞鸟集')

  // The last one has ended: the next page with a player doesn't look for another once more.
  await miniPlayer(app).locator('b').tap()
  await app.tap('暂停')
  await pointAt(app, 0.995)
  await app.page.mouse.down()
  await app.page.mouse.up()
  await app.back()
  await miniPlayer(app).getByLabel('播放', { exact: true }).tap()
  await expect(app.toast).toHaveText('没有更多数据了！')
  const asked = sentTo(app, 'bookCategoryRecording/query')
  await app.tap('5分钟听书')
  await app.settle()
  expect(asked.map(({ pageNum }) => pageNum)).not.toContain('3')
  await app.back()
  await app.tap('关闭播放器')
  await expect(miniPlayer(app)).toBeHidden()
})
