import type { Amount } from '@/foundation/money'
import type { Pavilion } from '@/foundation/records/bookWarehouse'
import { getData } from '@/foundation/request'

/** A pavilion with what it has of a product. */
export type ProductWarehouseStock = Pavilion & { totalStock?: Amount; soldQuantity?: Amount }

/** `productIds` are joined by commas. */
export const queryStocks = (productIds: string) =>
  getData<ProductWarehouseStock[]>('/client/bookWarehouse/queryProductWarehouseStock', { productIds })

/** NaN when the row doesn't tell its stock. */
export const remainingAt = ({ totalStock, soldQuantity }: ProductWarehouseStock) =>
  Number(totalStock ?? NaN) - Number(soldQuantity ?? 0)

/** The checkout can't change the pavilion, so one that has some left goes before one that merely carries it. */
export const redeemWarehouseCode = (rows: ProductWarehouseStock[]) =>
  (rows.find((row) => remainingAt(row) > 0) ?? rows.find(({ totalStock }) => Number(totalStock) > 0))
    ?.warehouseCode ?? ''
