import { shallowRef } from 'vue'
import { underway } from '@/foundation/async/underway'
import { getData, type Rows } from '@/foundation/request'
import { rowsOf } from '@/foundation/request/rowsOf'
import { topPage, usePage } from '@/runtime/pages'
import { scanBook } from '../../common/keeperCode'
import { bookParamsOf, isLent, type BookParams, type CopyRow } from './countedCopy'
import { say } from '../../common/say'

/** From a scan to one copy of the pavilion; an ISBN with several copies leaves `candidates` to choose from. */
export function useCopyLookup(warehouseCode: string, found: (copy: BookParams) => unknown) {
  const page = usePage()
  const candidates = shallowRef<CopyRow[]>()

  async function take(row?: CopyRow) {
    if (row && isLent(row)) return say('当前图书已被借出。')
    candidates.value = undefined
    await found(bookParamsOf(row))
  }

  async function scan() {
    const code = topPage() === page && (await scanBook())
    if (!code) return
    const fields = { id: code.bookId, isbnCode: code.isbnCode, warehouseCode }
    const rows = rowsOf(await underway(getData<Rows<CopyRow>>('/client/applet/bookItem/query', fields)))
    if (!rows || topPage() !== page) return
    if (rows.length > 1) candidates.value = rows
    else await take(rows[0])
  }

  const choose = (row?: CopyRow) => (row ? take(row) : say('请选择图书后在进行操作！'))

  return { candidates, scan, choose }
}
