import { readCode } from '@/discovery/scannedCode'
import { getData } from '@/foundation/request'
import { scanCode as scan } from '@/phone/scanner'
import { setStorage } from '@/phone/storage'
import { showToast } from '@/runtime/overlays'
import { replacePage } from '@/runtime/pages'
import type { Title } from './bookCategory'

const bookPage = '/pageshome/pages/bookDetails'
const say = (text: string) => showToast(text, { duration: 2000 })

/** Scans the next book: its page takes the place of this one. */
export async function scanCode() {
  const text = await scan()
  // The camera has to be asked for again.
  if (text === undefined) return setStorage('permissionCamera', 2)
  const code = readCode(text.trim(), ['copy', 'isbn'])
  if (code?.kind === 'copy') return openCopy(code.itemId)
  if (code?.kind === 'isbn') return openTitle(code.isbnCode)
  say('请扫描图书背面条形码')
}

async function openCopy(itemId: string) {
  const reply = await getData('/client/bookShare/bookItemDetail', { itemId })
  if (reply?.data) await replacePage(bookPage, { scene: itemId, from: 'scanCode' })
  else if (reply) say('未查询到图书相关信息')
}

async function openTitle(isbnCode: string) {
  const reply = await getData<Title[]>('/client/bookCategoryQuery/queryByBookCategoryVO', { isbnCode })
  const [title] = reply?.data ?? []
  if (title) await replacePage(bookPage, { isHaveScanAgain: true, id: title.id })
  else if (reply) say('Pagora暂无此书')
}
