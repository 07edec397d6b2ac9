import { longToast } from '@/foundation/longToast'
import { store } from '@/foundation/store'
import { openPage } from '@/runtime/pages'
import { situationOf } from '../availability'
import { bookTypes, borrowableCopies, unheldCopies, type BookType } from '@/foundation/records/bookCategory'
import { queryItemByWarehouse, secondTypes } from '../shared/usePavilionStock'
import { known, useBookPage, type BookPage } from '../useBookPage'
import { basketObstacle, borrowObstacle, noStock, purchaseObstacle } from './roads'
import { useChosenBook, type BookChoice } from './useChosenBook'
import { useRoad } from './useRoad'

/** What the page's buttons and links start. */
export function useBookActions() {
  const page = useBookPage()
  const { order, putAside } = useChosenBook()
  const take = useRoad()

  const isLent = () => borrowableCopies(page.data ?? {}) > 0
  const isLoanKnown = () => page.isLoanKnown
  const isSaleKnown = () => page.isSaleKnown
  /** What can be borrowed needs no look at what is sold. */
  const isBasketKnown = () => (isLent() || page.isSaleKnown) && page.isLoanKnown

  /** Runs an action, or toasts why it is refused. */
  const start = (
    booktype: BookType,
    isKnown: () => boolean,
    obstacle: (page: BookPage) => string | undefined,
    road: () => unknown,
  ) =>
    take(async () => {
      await known(page, isKnown)
      // Without a title the page already shows its error state.
      if (!page.data) return
      page.booktype = booktype
      const reason = obstacle(page)
      if (reason) longToast(reason)
      else await road()
    })

  /** Lets the reader choose: a copy in the pavilion of the page, else a pavilion. */
  function choose(selectType: 'basket' | 'buynow') {
    page.selectType = selectType
    if (page.findBooks) page.findPageShow = true
    else page.warehouseRepertorySelect = true
  }

  /** Continues with the scanned or assigned copy. */
  const takeCopy = (booktype: BookType, end: (choice: BookChoice) => unknown) =>
    page.shujiahao ? end({ booktype, copy: page.shujiahao }) : longToast(noStock)

  async function borrowNearby() {
    const { latitude, longitude } = page.userPosition
    if (!latitude || !longitude) return choose('buynow')
    const asked = { categoryId: page.id, secondType: secondTypes.borrow }
    const found = await queryItemByWarehouse(asked, page.userPosition)
    if (!found) return
    const [pavilion] = found
    if (pavilion) await order({ booktype: bookTypes.loan, pavilion })
    else longToast(noStock)
  }

  return {
    /** "立即借阅" */
    borrowReadVip: () =>
      start(bookTypes.loan, isLoanKnown, borrowObstacle, () => {
        const situation = situationOf(page)
        if (situation === 'region') return borrowNearby()
        const isOnlyOne = situation === 'members' && unheldCopies(page.data!) <= 1
        if (page.isHaveScanAgain || isOnlyOne) return takeCopy(bookTypes.loan, order)
        choose('buynow')
      }),

    /** "立即购买" */
    borrowReadqian: () =>
      start(bookTypes.used, isSaleKnown, purchaseObstacle, () =>
        situationOf(page) === 'scanned' ? takeCopy(bookTypes.used, order) : choose('buynow'),
      ),

    /** "加入书篮" */
    jiaruSelect: () =>
      start(bookTypes.loan, isBasketKnown, basketObstacle, () => {
        const situation = situationOf(page)
        if (situation !== 'region' && situation !== 'pavilion') return takeCopy(bookTypes.loan, putAside)
        // What can only be bought is offered for sale at once.
        if (!isLent() && page.availablePurchaseCount > 0) page.booktype = bookTypes.used
        choose('basket')
      }),

    /** What the reader has chosen: for the basket, or to have it at once. */
    warehouseRepertoryFunc: (choice: BookChoice, selectType: 'basket' | 'buynow') =>
      take(() => {
        page.booktype = choice.booktype
        page.findPageShow = false
        return selectType === 'basket' ? putAside(choice) : order(choice)
      }),

    /** "书篮" */
    clikBucket() {
      store.setValue('bookBasketfrom', 1)
      void openPage('/pages/bookBasket/index')
    },

    /** A tap on the loan block or the purchase block selects it. */
    bluekuan(kind: BookType) {
      if (page.booktype === kind) return
      page.booktype = kind
      page.isJoinBookBasket = false
    },

    /** The count of copies beside "购买", and after a scan that beside "借阅". */
    usedbookTanfun(kind: BookType) {
      page.booktype = kind
      choose('buynow')
    },

    /** The count of copies beside "借阅" in a pavilion. */
    findbookxilie() {
      if (situationOf(page) === 'members' && page.isHaveScanAgain) return
      page.booktype = bookTypes.loan
      choose('buynow')
    },
  }
}
