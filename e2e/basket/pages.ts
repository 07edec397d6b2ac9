import type { SweepLines } from '../pages'

export default {
  // With everything that another reader has put aside.
  'pages/bookBasket/index': ({ basketRows }) => {
    for (const row of basketRows) row.userId = 'U1001'
    return {}
  },
  'pagesbookBasket/pages/settlement': ({ savedCodes, titles }) => {
    const data = { dataJson: { warehouseCode: '001', bookList: titles.slice(0, 1) } }
    savedCodes.push({ id: 'checkout', data, until: Infinity, used: false })
    return { query: { scene: 'checkout' } }
  },
  'pagesbookBasket/pages/couponList': { query: { usageAmountRange: 1, can: '{"realRent":8}' } },
  'pagesbookBasket/pages/paySuccess': { query: { booktype: 0 } },
} satisfies SweepLines
