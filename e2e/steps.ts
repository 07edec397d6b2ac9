// What people do on their phones in more than one flow.
import { readFileSync } from 'node:fs'
import type { Locator } from '@playwright/test'
import type { Phone } from './fixtures'

type File = { name: string; mimeType: string; buffer: Buffer }

const drawing: File = {
  name: 'book.png',
  mimeType: 'image/svg+xml',
  buffer: readFileSync(new URL('../public/icon.svg', import.meta.url)),
}

/** Taps the button of this name; of several the one that lies on top. */
export const press = (app: Phone, name: string) =>
  app.screen.getByRole('button', { name, exact: true }).filter({ visible: true }).last().tap()

async function giveFile(app: Phone, button: string, file: File) {
  const chooser = app.page.waitForEvent('filechooser')
  await app.tap(button)
  await (await chooser).setFiles(file)
}

/** Answers the question where a photo shall come from. */
export const pickPhoto = (app: Phone, photo = drawing) => giveFile(app, '从相册里选择', photo)

/** Shows a code to the open scanner. */
export async function showCode(app: Phone, code: string) {
  await app.screen.getByLabel('码的内容').fill(code)
  await app.screen.getByLabel('码的内容').press('Enter')
}

/** The picture itself: in a screenshot the squares of a code are blurred. */
export async function pictureOf(image: Locator): Promise<File> {
  const address = await image.getAttribute('src')
  return { name: 'code.png', mimeType: 'image/png', buffer: Buffer.from(address!.split(',')[1]!, 'base64') }
}

export async function scanPicture(app: Phone, picture: File) {
  await app.tap('扫一扫')
  await giveFile(app, '识别图片里的码', picture)
}

export const printedLabels = (app: Phone) => app.page.locator('[aria-label="标签打印机"] img')

/** From the search page to the page of a title. */
export async function searchTitle(app: Phone, name: string) {
  await app.fill('书名/作者/书阁', name)
  await app.screen.getByRole('searchbox').press('Enter')
  await app.screen.locator('main h3').getByText(name, { exact: true }).tap()
}

/** From the page of a title to its checkout. */
export async function borrowAt(app: Phone, pavilion: string) {
  await app.tap('立即借阅')
  await app.tap(pavilion)
  await app.tap('确定')
  await app.sees('结算', pavilion)
}
