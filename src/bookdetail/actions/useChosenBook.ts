import { openSettlement, type SettlementRow } from '@/foundation/records/settlementHandOver'
import { isMembersOnly } from '@/foundation/records/bookWarehouse'
import { addBook } from '@/foundation/records/bookQueries'
import { findBooksBasket } from '@/foundation/records/findBooksBasket'
import { getData, isAnswered, isRefused, success } from '@/foundation/request'
import { useBorrowGate } from '@/organisations/shared/warehouseAccess/useBorrowGate'
import type { GatedPavilion } from '@/organisations/shared/warehouseAccess/useWarehouseAccess'
import { memberLoanDays, type WarehouseAccess } from '@/organisations/shared/warehouseAccess/warehouseAccess'
import { hideToast, showToast } from '@/runtime/overlays'
import { topPage, usePage } from '@/runtime/pages'
import { bookTypes, type BookType, type Title } from '@/foundation/records/bookCategory'
import type { BookItem } from '@/foundation/records/bookItem'
import type { Fineness } from '@/foundation/records/fineness'
import { findPavilion, pavilionDetail } from '@/foundation/records/pavilions'
import { useBookPage } from '../useBookPage'

type Home = GatedPavilion & { warehouse?: string | null }

/** What the reader has decided for. */
export interface BookChoice {
  booktype: BookType
  /** Where the book comes from; without one, from the pavilion of the page. */
  pavilion?: Home
  /** Without one, the pavilion assigns a copy. */
  copy?: BookItem
  /** In which condition any copy is bought. */
  secondHandFineness?: Fineness
}

const gradeOf = ({ booktype, copy, secondHandFineness }: BookChoice) =>
  booktype === bookTypes.used ? (copy?.secondHandFineness ?? secondHandFineness) : undefined

/** The last step of every action: the checkout, or a basket. */
export function useChosenBook() {
  const page = useBookPage()
  const ownPage = usePage()
  const canBorrow = useBorrowGate()

  /**
   * The page's pavilion, also when the server tells nothing of it. Not for loans, which must know for certain whether it
   * lends to members only.
   */
  async function knownPavilion(): Promise<Home | undefined> {
    const { findwarehouseCode: warehouseCode, findwarehouseType: warehouseType } = page
    const reply = await pavilionDetail(warehouseCode)
    if (isRefused(reply)) hideToast()
    if (isAnswered(reply)) return reply.data ?? { warehouseCode, warehouseType }
  }

  /** The title with the pavilion's stock; in a pavilion the page has loaded it already. */
  async function titleIn(warehouseCode: string, booktype: BookType) {
    if (page.findBooks) return page.data
    const fields = { categoryId: page.id, warehouseCode }
    const reply = await getData<Title>('/client/bookCategoryQuery/bookCategoryDetail', fields)
    if (success(reply) && reply.data) return reply.data
    if (booktype === bookTypes.used) showToast('购买信息加载失败，请重试')
    else if (success(reply)) showToast('未查询到图书相关信息')
  }

  /** Goes to the checkout. */
  async function order(choice: BookChoice) {
    const { booktype, copy } = choice
    const isLoan = booktype === bookTypes.loan
    const pavilion =
      choice.pavilion ?? (await (isLoan ? findPavilion(page.findwarehouseCode) : knownPavilion()))
    if (!pavilion || !(await canBorrow(pavilion))) return
    const { warehouse, warehouseCode } = pavilion
    const [title, day] = await Promise.all([titleIn(warehouseCode, booktype), daysOf(booktype, pavilion)])
    // No checkout if the user has left the page meanwhile.
    if (!title || !day || topPage() !== ownPage) return
    // Closed only now, so that the same offer can be tapped again after a failure.
    page.warehouseRepertorySelect = false

    const secondHandFineness = gradeOf(choice)
    const row: SettlementRow = {
      ...title,
      bookItemId: copy?.id ?? '',
      latticeId: copy?.latticeId ?? '',
      shareBookFreeType: copy?.shareBookFreeType ?? 1,
      ...(secondHandFineness && { secondHandFineness, shujiahao: { secondHandFineness } }),
    }
    await openSettlement({
      bookList: [row],
      day,
      booktype,
      groups: [{ warehouse: warehouse ?? '', warehouseCode, list: [row] }],
      findBooks: page.findBooks,
      isScanBook: page.isScanBook,
      isSecondScanCode: booktype === bookTypes.used && !!copy && copy.id === page.shuahaoid,
      pavilion: page.findBooks ? warehouseCode : undefined,
    })
  }

  /** Puts the book into the basket: that on the phone when it belongs to a members-only pavilion. */
  async function putAside(choice: BookChoice) {
    page.warehouseRepertorySelect = false
    const { booktype, copy } = choice
    const pavilion = choice.pavilion ?? (await knownPavilion())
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

/** The loan days; undefined when the settings of a members-only pavilion failed to load. */
async function daysOf(booktype: BookType, pavilion: Home) {
  if (booktype !== bookTypes.loan) return 7
  if (!isMembersOnly(pavilion)) return 30
  const { warehouseCode } = pavilion
  const reply = await getData<WarehouseAccess>('/client/warehouseAccess/state', { warehouseCode })
  return success(reply) ? memberLoanDays(reply.data?.settings ?? {}) : undefined
}
