import { daysFromNow } from '../../../server/framework/time'
import { priceOf } from '../../../server/records/productOrders'
import type { SweepLines } from '../../pages'

export default {
  'pagesPoints/spendPoints/submitOrder': ({ products }) => ({
    storage: {
      haowuListOutput: [
        {
          warehouseCode: '001',
          list: products.slice(0, 2).map((product) => ({ ...product, productId: product.id })),
        },
      ],
    },
  }),
  'pagesPoints/spendPoints/submitOrderResult': ({ orderProducts }) => ({
    query: { deliveryMode: 'pickup', orderId: orderProducts[0]!.id },
  }),
  'pagesPoints/spendPoints/selfOrdering': ({ orderProducts }) => {
    const unpaid = orderProducts.find(({ orderStatus }) => orderStatus === 0)!
    const price = priceOf(unpaid.items, 1, false, 0)
    Object.assign(unpaid, price, { collectType: 1, orderTime: daysFromNow(-0.001) })
    return { query: { id: unpaid.id } }
  },
  'pagesPoints/spendPoints/expressOrdering': ({ orderProducts }) => ({
    query: { id: orderProducts.find(({ orderStatus }) => orderStatus === 2)!.id },
  }),
  'pagesPoints/spendPoints/virtualOrdering': ({ orderProducts }) => ({
    query: { orderId: orderProducts.find(({ collectType }) => collectType === 3)!.id },
  }),
} satisfies SweepLines
