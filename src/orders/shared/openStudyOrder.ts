import { underway } from '@/foundation/async/underway'
import { wait } from '@/foundation/async/wait'
import { showToast } from '@/runtime/overlays'
import { addressOf, openPage, topPage, type Page, type PageAddress } from '@/runtime/pages'
import { afterSalePageOf, listAfterSales, openAfterSale } from './latestAfterSale'
import { bookstoreIdOf, evaluateIdOf, isReviewed, type StudyOrder } from './studyOrder'

const orderDetail = '/pagesstudy/pages/orderDetail?'
const timeLimit = 15_000

/** The page on which an order is being looked up: whoever leaves it can open another one. */
let opening: Page | undefined

/** Opens an address; that of a study order leads to its after-sale page while one is open. */
export async function openStudyOrder(address: PageAddress, open = openPage) {
  if (!address.startsWith(orderDetail)) return void (await open(address))
  const page = topPage()
  if (opening === page) return
  const query = new URLSearchParams(address.slice(orderDetail.length))
  const orderId = query.get('id')
  if (!orderId) return void (await open(address))

  opening = page
  try {
    const seller = query.get('role') !== 'buyer'
    const late = wait(timeLimit).then(() => 'late' as const)
    const afterSales = await underway(Promise.race([listAfterSales(orderId, seller), late]))
    if (topPage() !== page) return
    if (afterSales === 'late') return showToast('订单状态加载超时，请重试')
    if (!afterSales) return showToast('订单状态加载失败，请重试')
    const afterSaleId = openAfterSale(afterSales)?.id
    await (afterSaleId ? open(afterSalePageOf(seller), { orderId, afterSaleId }) : open(address))
  } finally {
    if (opening === page) opening = undefined
  }
}

/** The buyer's page of an order under a status key; what the order doesn't have is left out of the query. */
export const buyerOrderAddress = (order: StudyOrder, status: string) =>
  addressOf('pagesstudy/pages/orderDetail', {
    role: 'buyer',
    status,
    id: order.id ?? order.orderId ?? '',
    evaluateId: evaluateIdOf(order) || undefined,
    bookstoreId: bookstoreIdOf(order) || undefined,
    afterSaleState: order.afterSaleState || undefined,
    afterSaleFlow: order.afterSaleFlow || undefined,
    afterSaleWay: order.afterSaleWay || undefined,
  })

/** The buyer's review of a finished order, or the page that writes it. */
export const openStudyReview = (order: StudyOrder) =>
  isReviewed(order)
    ? openPage('/pagesstudy/pages/rating', {
        bookstoreId: bookstoreIdOf(order),
        evaluateId: evaluateIdOf(order),
      })
    : openPage('/pagesstudy/pages/orderReview', { id: order.id ?? order.orderId ?? '' })
