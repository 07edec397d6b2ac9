import { momentOf, type DateText } from '@/foundation/format/dates'
import { underway } from '@/foundation/async/underway'
import { wait } from '@/foundation/async/wait'
import type { Sparse } from '@/foundation/records/sparse'
import { getData, success, type Rows } from '@/foundation/request'
import { rowsIn } from '@/foundation/request/rowsOf'
import type { Code } from '@/foundation/status/orderStates'
import { showToast } from '@/runtime/overlays'
import { addressOf, openPage, topPage, type PageAddress } from '@/runtime/pages'
import { bookstoreIdOf, evaluateIdOf, isReviewed, type StudyOrder } from './studyOrder'

type AfterSale = Sparse<{
  id: string
  afterSaleStatus: Code
  refundReasonCode: string
  createTime: DateText
  applyTime: DateText
}>

const orderDetail = '/pagesstudy/pages/orderDetail?'
const openStates = [1, 3, 4, 5, 6, 7]
const timeLimit = 15_000

/** The newest after-sale that is still open. The refund of a cancelled order is no after-sale. */
function openAfterSale(afterSales: AfterSale[]) {
  const madeAt = ({ createTime, applyTime }: AfterSale) => momentOf(createTime || applyTime) || 0
  return afterSales
    .filter(({ id, refundReasonCode }) => id && !String(refundReasonCode).startsWith('ORDER_CANCEL_'))
    .filter(({ afterSaleStatus }) => openStates.includes(Number(afterSaleStatus)))
    .sort((one, other) => madeAt(other) - madeAt(one))[0]
}

let opening = false

/** Opens an address; that of a study order leads to its after-sale page while one is open. */
export async function openStudyOrder(address: PageAddress, open = openPage) {
  if (!address.startsWith(orderDetail)) return void (await open(address))
  if (opening) return
  const query = new URLSearchParams(address.slice(orderDetail.length))
  const orderId = query.get('id')
  if (!orderId) return void (await open(address))

  opening = true
  try {
    const page = topPage()
    const seller = query.get('role') !== 'buyer'
    const fields = { seller, orderId, pageNum: 1, pageSize: 100 }
    const asked = getData<Rows<AfterSale> | AfterSale[]>(
      '/client/personalBookstore/afterSale/list',
      fields,
      'wutip',
    )
    const reply = await underway(Promise.race([asked, wait(timeLimit).then(() => 'late' as const)]))
    if (reply === 'late') return showToast('订单状态加载超时，请重试')
    if (topPage() !== page) return
    if (!success(reply)) return showToast('订单状态加载失败，请重试')
    const afterSaleId = openAfterSale(rowsIn(reply.data))?.id
    if (!afterSaleId) await open(address)
    else
      await open(seller ? '/pagesstudy/pages/afterSale' : '/pagesstudy/pages/refundApply', {
        orderId,
        afterSaleId,
      })
  } finally {
    opening = false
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
