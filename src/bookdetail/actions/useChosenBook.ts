import { openSettlement, type SettlementRow } from '@/foundation/records/settlementHandOver'
import { isMembersOnly } from '@/foundation/records/bookWarehouse'
import { addBook } from '@/foundation/records/bookQueries'
import { findBooksBasket } from '@/foundation/records/findBooksBasket'
import { getData, success } from '@/foundation/request'
import { useBorrowGate } from '@/organisations/shared/warehouseAccess/useBorrowGate'
import type { GatedPavilion } from '@/organisations/shared/warehouseAccess/useWarehouseAccess'
import type { WarehouseAccess } from '@/organisations/shared/warehouseAccess/warehouseAccess'
import { removeStorage, setStorage } from '@/phone/storage'
import { topPage, usePage } from '@/runtime/pages'
import type { BookType, Title } from '@/foundation/records/bookCategory'
import type { BookItem } from '@/foundation/records/bookItem'
import type { Fineness } from '@/foundation/records/fineness'
import { useBookPage } from '../useBookPage'
import { memberLoanDays } from '../shared/roads'

type Home = GatedPavilion & { warehouse: string }

/** What the reader has decided for. */
export interface BookChoice {
  booktype: BookType
  /** Where the book comes from; without one, from the pavilion of the page. */
  pavilion?: Home
  /** Without one, the pavilion gives any. */
  copy?: BookItem
  /** In which condition any copy is bought. */
  secondHandFineness?: Fineness
}

const gradeOf = ({ booktype, copy, secondHandFineness }: BookChoice) =>
  booktype === 2 ? (copy?.secondHandFineness ?? secondHandFineness) : undefined

/** Where every way of the page ends: at a checkout or in a basket. */
export function useChosenBook() {
  const page = useBookPage()
  const ownPage = usePage()
  const canBorrow = useBorrowGate()

  /** The title as the pavilion has it; the page shows that already when it stands for one. */
  async function titleIn(warehouseCode: string) {
    if (page.findBooks) return page.data
    const fields = { categoryId: page.id, warehouseCode }
    const reply = await getData<Title | null>('/client/bookCategoryQuery/bookCategoryDetail', fields)
    return success(reply) ? (reply.data ?? undefined) : undefined
  }

  /** Goes to the checkout. */
  async function order(choice: BookChoice) {
    const { booktype, copy } = choice
    const pavilion = choice.pavilion ?? (await pavilionOf(page.findwarehouseCode))
    if (!pavilion || !(await canBorrow(pavilion))) return
    const { warehouse, warehouseCode } = pavilion
    const [title, day] = await Promise.all([titleIn(warehouseCode), daysOf(booktype, pavilion)])
    // Who has left the page meanwhile is not followed by a checkout.
    if (!title || !day || topPage() !== ownPage) return

    const secondHandFineness = gradeOf(choice)
    const row: SettlementRow = {
      ...title,
      bookItemId: copy?.id ?? '',
      latticeId: copy?.latticeId ?? '',
      shareBookFreeType: copy?.shareBookFreeType ?? 1,
      ...(secondHandFineness && { secondHandFineness, shujiahao: { secondHandFineness } }),
    }
    if (booktype === 2 && copy && copy.id === page.shuahaoid)
      setStorage('isSecondScanCode', 'isSecondScanCode')
    else removeStorage('isSecondScanCode')
    await openSettlement({
      bookList: [row],
      day,
      booktype,
      groups: [{ warehouse, warehouseCode, list: [row] }],
      findBooks: page.findBooks,
      // A title's code may be scanned anywhere: its books still have to be fetched.
      isScanBook: page.isScanBook && page.findBooks,
      pavilion: page.findBooks ? warehouseCode : undefined,
    })
  }

  /** Puts the book into the basket: that on the phone when it belongs to a members-only pavilion. */
  async function putAside(choice: BookChoice) {
    const { booktype, copy } = choice
    const pavilion = choice.pavilion ?? (await pavilionOf(page.findwarehouseCode))
    if (!pavilion) return
    if (isMembersOnly(pavilion)) {
      if (!copy || !(await canBorrow(pavilion))) return
      findBooksBasket.add(copy.id)
    } else {
      const { warehouseCode } = pavilion
      if (!(await addBook(true, page.id, booktype, copy?.id, gradeOf(choice), warehouseCode))) return
    }
    page.isJoinBookBasket = true
    void page.getRegeo()
  }

  return { order, putAside }
}

async function pavilionOf(warehouseCode: string) {
  const reply = await getData<Home | null>('/client/bookWarehouse/detail', { warehouseCode })
  return success(reply) ? (reply.data ?? undefined) : undefined
}

/** Nothing when the rules of a members-only pavilion could not be had. */
async function daysOf(booktype: BookType, pavilion: Home) {
  if (booktype !== 0) return 7
  if (!isMembersOnly(pavilion)) return 30
  const { warehouseCode } = pavilion
  const reply = await getData<WarehouseAccess | null>('/client/warehouseAccess/state', { warehouseCode })
  return success(reply) ? memberLoanDays(reply.data?.settings ?? {}) : undefined
}
