/*
 * Serves the points mall's catalogue: classifications, a filtered and sorted product list, one
 * product's details, and the stock of chosen products in each pavilion. The handlers read the
 * records and change none of them.
 */
import { byDistance } from '../foundation/bookWarehouse'
import { within } from '../framework/filters'
import { get, paged, refuse } from '../framework/routes'
import type { Product } from '../records/products'

get('/client/productClassification/queryWithOutPage', ({ db }) => db.productClassifications)

const sortFields: Record<string, 'soldQuantity' | 'cashPrice'> = { sale: 'soldQuantity', price: 'cashPrice' }

get('/client/product/query', ({ db, fields }) => {
  const equal = ['productClassificaId', 'isPointsExchange'] satisfies (keyof Product)[]
  // `filter` makes a new array, so the sort below can work in place without reordering
  // `db.products`.
  const found = db.products.filter(
    (product) =>
      product.productName.includes(fields.productName) &&
      equal.every((name) => !fields[name] || String(product[name]) === fields[name]) &&
      within(product.cashPrice, fields.minCashPrice, fields.maxCashPrice) &&
      within(product.pointsRequired, fields.minPointsRequired, fields.maxPointsRequired),
  )
  // `price_desc` splits into `price` and `desc`, which sorts by `cashPrice` downwards. An unknown
  // key leaves the stored order.
  const [key = '', direction] = fields.sortType.split('_')
  const by = sortFields[key]
  if (by) found.sort((one, other) => (one[by] - other[by]) * (direction === 'desc' ? -1 : 1))
  return paged(found, fields)
})

get(
  '/client/product/detail',
  ({ db, fields }) => db.products.find(({ id }) => id === fields.id) ?? refuse('商品不存在'),
)

/** One row for each pavilion; with several products, their figures together. */
get('/client/bookWarehouse/queryProductWarehouseStock', ({ db, fields }) => {
  const stocks = db.productStocks.filter(({ productId }) => fields.productIds.split(',').includes(productId))
  return byDistance(db.pavilions, fields).flatMap((pavilion) => {
    const own = stocks.filter(({ warehouseCode }) => warehouseCode === pavilion.warehouseCode)
    const sum = (name: 'totalStock' | 'soldQuantity') => own.reduce((total, row) => total + row[name], 0)
    // The empty array makes `flatMap` drop a pavilion that has no stock row for these products;
    // one whose rows add up to 0 stays.
    return own.length ? { ...pavilion, totalStock: sum('totalStock'), soldQuantity: sum('soldQuantity') } : []
  })
})
