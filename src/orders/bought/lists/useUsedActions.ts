import { ref } from 'vue'
import { imageAddress } from '@/foundation/format/images'
import { fixed } from '@/foundation/money'
import { copyyes } from '@/foundation/place/addresses'
import { showToast } from '@/runtime/overlays'
import { openPage } from '@/runtime/pages'
import { buyerOrderAddress, openStudyOrder, openStudyReview } from '../../shared/openStudyOrder'
import type { CardAction } from '@/shell/orders/orderCard.vue'
import { openOrderSecond, rateSecond } from '../../shared/orderSecond'
import { bookstoreIdOf } from '../../shared/studyOrder'
import { useReceiveStudy } from '../../shared/useOrderChanges'
import type { OrderList } from '@/shell/orders/useOrderList'
import { useSecondPayment } from '../../shared/usePurchasePayment'
import { readStudyStatus, useStudyPayment } from '../../shared/useStudyPayment'
import { actions, type RowAction, type UsedRow } from './usedRow'

const primary: RowAction[] = ['立即支付', '确认收货', '去评价', '查看评价']

/** What the rows of the used-order list do. Every change reloads the list from its first page. */
export function useUsedActions(list: OrderList<UsedRow>) {
  const reload = () => list.reload()
  const secondPayment = useSecondPayment({ paid: reload, cancelled: reload, quiet: true })
  const studyPayment = useStudyPayment(
    () => {
      showToast('支付成功', { icon: 'success' })
      void reload()
    },
    { waitForResult: true },
  )
  /** The rows may be of any tab, so the order itself is asked how it stands. */
  async function readStatus(orderId: string) {
    const [status] = await Promise.all([readStudyStatus(orderId), reload()])
    return status
  }
  const receive = useReceiveStudy(readStatus)
  /** The study order whose cancel panel is open. */
  const cancelling = ref<string>()

  function openRow(row: UsedRow) {
    if (row.isStudy) return openStudyOrder(buyerOrderAddress(row.raw, row.statusKey))
    list.mark(row)
    return openOrderSecond(row)
  }

  const openSeller = ({ raw, sellerUserId }: UsedRow) =>
    openPage('/pageshome/pages/other/persionCenter', {
      bookstoreId: bookstoreIdOf(raw),
      userId: sellerUserId,
    })

  function review(row: UsedRow) {
    if (row.isStudy) return openStudyReview(row.raw)
    list.mark(row)
    return rateSecond(row.raw)
  }

  /** Without a price of its own the sheet shows that of the row; a 0 may only mean that the row has none. */
  const paySecond = ({ raw, price }: UsedRow) =>
    secondPayment.settlementSubmit(raw, Number(price) ? price : raw.totalPay)

  const handlers: Record<RowAction, (row: UsedRow) => unknown> = {
    联系卖家: ({ id, sellerUserId, sellerName, productName, price, cover }) =>
      openPage('/pagesstudy/pages/tradeChat', {
        role: 'buyer',
        peerUserId: sellerUserId,
        peer: sellerName,
        orderId: id,
        product: productName,
        price: fixed(price),
        cover: imageAddress(cover),
      }),
    取消订单: ({ id }) => (cancelling.value = id),
    立即支付: (row) => (row.isStudy ? studyPayment.open(row) : paySecond(row)),
    查看物流: ({ id }) => openPage('/pagesshare/pages/logistics', { shareId: id, orderType: 11 }),
    复制单号: ({ logisticsText }) => copyyes(String(logisticsText).trim().split(/\s+/).at(-1)!, 'wuliu'),
    确认收货: ({ id }) => receive(id),
    查看自提信息: openRow,
    '退款/售后': ({ id }) => openPage('/pagesstudy/pages/refundApply', { id, source: 'done' }),
    去评价: review,
    查看评价: review,
    查看售后进度: ({ id, raw }) =>
      openPage('/pagesstudy/pages/refundApply', {
        status: raw.afterSaleState || 'pending',
        id,
        flow: raw.afterSaleFlow || undefined,
        way: raw.afterSaleWay || undefined,
      }),
  }

  const buttonsOf = (row: UsedRow): CardAction[] =>
    actions(row).map((name) => ({ name, primary: primary.includes(name), act: () => handlers[name](row) }))

  return { sheet: secondPayment.sheet, studyPayment, readStatus, cancelling, openRow, openSeller, buttonsOf }
}
