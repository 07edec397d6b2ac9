import type { LocalServer } from '../server/index'

type Query = Record<string, string | number>
type Need = Query | ((db: LocalServer['db']) => Query)

/**
 * What the sweep opens a page with, where it needs more than its route. A reader opens it, unless another
 * person is named: `'…/page': ['keeper', { id: 1 }]`.
 */
export const pages: Record<string, Need | [as: 'keeper' | 'visitor', need?: Need]> = {
  'pages/index/login': ['visitor'],
  // With everything that another reader has put aside.
  'pages/bookBasket/index': ({ basketRows }) => {
    for (const row of basketRows) row.userId = 'U1001'
    return {}
  },
  'pageshome/pages/bookDetails': ({ titles }) => ({ id: titles[0]!.id }),
  'pageshome/pages/searchEntry': ({ titles }) => ({ isbnCode: titles[0]!.isbnCode }),
  'pagesbookBasket/pages/settlement': ({ savedCodes, titles }) => {
    const data = { dataJson: { warehouseCode: '001', bookList: titles.slice(0, 1) } }
    savedCodes.push({ id: 'checkout', data, until: Infinity, used: false })
    return { scene: 'checkout' }
  },
  'pagesbookBasket/pages/couponList': { usageAmountRange: 1, can: '{"realRent":8}' },
  'pagesbookBasket/pages/paySuccess': { booktype: 0 },
  'pageshome/pages/other/loanSlipDetails': ({ orderLoans }) => ({ id: orderLoans[0]!.id }),
  'pageshome/pages/other/takeTheBook': ({ orderLoans }) => {
    const { id, warehouseCode } = orderLoans.find(({ status }) => status === 20)!
    return { type: 'borrow', id, warehouseCode }
  },
  'pagesmy/pages/deposit/returnBookzison': ({ orderLoans }) => ({
    from: 'jieyue',
    id: orderLoans.find(({ status }) => status === 4)!.id,
  }),
}
