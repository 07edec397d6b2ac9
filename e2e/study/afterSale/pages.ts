import type { Db } from '../../../server/framework/records'
import type { SweepLines } from '../../pages'

/** A delivered return shows the most cards. */
const delivered = (side: 'buyerUserId' | 'sellerUserId') => (db: Db) => {
  const { id, orderId } = db.studyAfterSales.find(
    (sale) => sale[side] === 'U1001' && sale.afterSaleStatus === 6,
  )!
  return { query: { orderId, afterSaleId: id } }
}

export default {
  'pagesstudy/pages/refundApply': delivered('buyerUserId'),
  'pagesstudy/pages/afterSale': delivered('sellerUserId'),
} satisfies SweepLines
