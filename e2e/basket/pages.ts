import { isLendable } from '../../server/records/copies'
import type { SweepLines } from '../pages'

export default {
  // With everything that another reader has put aside.
  'pages/bookBasket/index': ({ basketRows }) => {
    for (const row of basketRows) row.userId = 'U1001'
    return {}
  },
  'pagesbookBasket/pages/settlement': ({ savedCodes, titles, copies }) => {
    const copy = copies.find((copy) => copy.warehouseId === '001' && isLendable(copy))!
    const title = titles.find(({ id }) => id === copy.categoryId)
    const data = { dataJson: { warehouseCode: '001', bookList: [{ ...title, bookItemId: copy.id }] } }
    savedCodes.push({ id: 'checkout', data, until: Infinity, used: false })
    return { query: { scene: 'checkout' } }
  },
  'pagesbookBasket/pages/couponList': { query: { usageAmountRange: 1, can: '{"realRent":8}' } },
  'pagesbookBasket/pages/paySuccess': ({ orderLoans }) => ({
    query: { booktype: 0 },
    storage: { orderId: orderLoans.find(({ status }) => status === 20)!.id },
  }),
  'pages/bookBasket/findbookBasket': ({ copies }) => {
    const cityName = { id: '370112', name: '历城区' }
    const kept = copies.filter((copy) => copy.warehouseId === '011' && isLendable(copy)).slice(0, 3)
    const findBooksBasket = kept.map(({ id }) => ({ bookItemId: id, regionId: cityName.id }))
    return { storage: { cityName, findBooksBasket } }
  },
} satisfies SweepLines
