import { computed, reactive } from 'vue'
import { longToast } from '@/foundation/longToast'
import type { BookCategory } from '@/foundation/records/bookCategory'
import type { PavilionStockRow } from '@/foundation/records/bookItem'
import { queryItemByWarehouse, secondTypes, type SecondType } from '@/bookdetail/shared/usePavilionStock'
import { isIsbn } from '@/shell/scan/scannedCode'
import { latest } from '@/foundation/async/latest'
import { getData, post, success } from '@/foundation/request'
import { underway } from '@/foundation/async/underway'
import { useAction } from '@/foundation/async/useAction'
import type { BookBasketCategory } from '../bookBasket'
import type { KeptCopy } from '../internal/keptCopy'
import { usePutAside } from './usePutAside'

/** What another copy is looked for: a row of the server's basket, a copy that the phone keeps, or a title. */
type Wanted =
  | { kind: 'row'; row: BookBasketCategory }
  | { kind: 'kept'; row: KeptCopy }
  | { kind: 'title'; row: BookCategory }

/** Lets the reader choose a copy of a title, for a row of the basket or as a new one, then calls `added`. */
export function useChangeBook(added: () => void) {
  const putAside = usePutAside()
  const chooser = reactive({
    chooseOneDialog: false,
    /** For what the copies are offered. */
    bookDetailType: secondTypes.borrow as SecondType,
    categoryName: '',
    changeBookList: [] as PavilionStockRow[],
    /** The id of the chosen copy. */
    chosen: '',
  })
  const newest = latest()
  let wanted: Wanted | undefined

  const copies = computed(() => chooser.changeBookList.flatMap((row) => row.bookItemCategoryList ?? []))

  /** Looks for other copies than the row's own, those of a members-only pavilion there only. True when it has any. */
  async function load({ kind, row }: Wanted, secondType: SecondType) {
    const categoryId = (kind === 'title' ? row.id : row.categoryId) ?? ''
    const warehouseCode = kind === 'kept' ? row.warehouseCode : undefined
    const own = kind === 'title' ? undefined : row.bookItemId
    const found = await newest(queryItemByWarehouse({ categoryId, warehouseCode, secondType }))
    if (!found) return false
    chooser.bookDetailType = secondType
    chooser.categoryName = row.categoryName ?? ''
    chooser.changeBookList = found.flatMap((pavilion) => {
      const bookItemCategoryList = (pavilion.bookItemCategoryList ?? [])
        .filter(({ id }) => id !== own)
        .map((copy) => ({ ...copy, secondPrice: copy.secondPrice ?? row.secondPrice ?? undefined }))
        .sort((one, other) => one.secondHandFineness - other.secondHandFineness)
      return bookItemCategoryList.length ? { ...pavilion, bookItemCategoryList } : []
    })
    chooser.chosen = copies.value[0]?.id ?? ''
    if (!copies.value.length) longToast('暂无库存')
    return copies.value.length > 0
  }

  async function open(next: Wanted) {
    wanted = next
    if (!(await load(next, secondTypes.borrow))) return
    if (copies.value.length > 1) chooser.chooseOneDialog = true
    else await take()
  }

  /** The new copy comes in before the old one goes: whatever fails, the reader still has one of them. */
  async function take() {
    const copy = copies.value.find(({ id }) => id === chooser.chosen)
    if (!copy || !wanted) return
    const { kind, row } = wanted
    if (!(await putAside(copy, kind === 'kept' ? row.id : undefined))) return
    if (kind === 'row') await post('/client/bookBasket/delete', { id: row.id })
    chooser.chooseOneDialog = false
    added()
  }

  return {
    chooser,
    changeBook: useAction((row: BookBasketCategory) => underway(open({ kind: 'row', row }))),
    changeAnotherBook: useAction((row: KeptCopy) => underway(open({ kind: 'kept', row }))),

    scanWithIsbnCode: useAction(async (isbnCode: string) => {
      if (!isIsbn(isbnCode)) return longToast('请扫描图书背面条形码')
      const path = '/client/bookCategoryQuery/queryByBookCategoryVO'
      const reply = await underway(getData<BookCategory[]>(path, { isbnCode }))
      if (!success(reply)) return
      const [row] = reply.data ?? []
      if (row) await underway(open({ kind: 'title', row }))
      else longToast('暂无库存')
    }),

    /** Looks for copies to borrow or to buy instead. */
    async changeBookDetailType(type: SecondType) {
      if (wanted) await load(wanted, type)
    },

    joinBasketConfirm: useAction(() => underway(take())),
  }
}
