import { ref, shallowRef } from 'vue'
import { underway } from '@/foundation/async/underway'
import { getData, type Rows } from '@/foundation/request'
import { rowsOf } from '@/foundation/request/rowsOf'
import { topPage, usePage } from '@/runtime/pages'
import { bookCodeIn, scanText, type BookCode } from '../../common/keeperCode'
import { bookParamsOf, type BookParams, type CopyRow } from './countedCopy'
import { say } from '../../common/say'
import { isLent } from '../keeperCopy'

/** From a scan to one copy of the pavilion; an ISBN with several copies leaves `candidates` to choose from. */
export function useCopyLookup(warehouseCode: string, found: (copy: BookParams) => unknown) {
  const page = usePage()
  const candidates = shallowRef<CopyRow[]>()
  /** The last scan hasn't led to a copy, so the one on the screen isn't the one in the keeper's hand. */
  const missed = ref(false)

  async function take(row?: CopyRow) {
    if (row && isLent(row)) return say('当前图书已被借出。')
    candidates.value = undefined
    missed.value = false
    await found(bookParamsOf(row))
  }

  async function find({ bookId: id, isbnCode }: BookCode) {
    const fields = { id, isbnCode, warehouseCode }
    return rowsOf(await underway(getData<Rows<CopyRow>>('/client/applet/bookItem/query', fields)))
  }

  async function scan() {
    const text = topPage() === page && (await scanText())
    if (!text) return
    const code = bookCodeIn(text)
    const rows = code && (await find(code))
    if (rows?.length !== 1) missed.value = true
    if (!rows || topPage() !== page) return
    if (rows.length > 1) candidates.value = rows
    else await take(rows[0])
  }

  const choose = (row?: CopyRow) => (row ? take(row) : say('请选择图书后在进行操作！'))

  return { candidates, missed, scan, choose }
}
