import { records } from '../framework/records'
import { get, paged } from '../framework/routes'

declare module '../framework/records' {
  interface Db {
    warehouseProfitBills: WarehouseProfitBill[]
  }
}

/** A line of what a pavilion has earned; `parentFinanceId` is the `orderId` of the ledger's row. */
interface WarehouseProfitBill {
  id: string
  parentFinanceId: string
  orderId: string
  /** 1 lending, 2 a used book, 3 a deduction */
  orderType: number
  /** Of lending: 1 shelving, 2 a loan, 3 a return */
  sourceType: number
  /** 1 earned, 2 deducted */
  type: number
  amount: number
}

/** What a line says of the business behind it. */
export const profitLines = {
  shelving: { orderType: 1, sourceType: 1, type: 1 },
  loan: { orderType: 1, sourceType: 2, type: 1 },
  returned: { orderType: 1, sourceType: 3, type: 1 },
  usedBook: { orderType: 2, sourceType: 0, type: 1 },
  deduction: { orderType: 3, sourceType: 0, type: 2 },
}

records('warehouseProfitBills', () => [])

get('/client/warehouseProfitBill/query', ({ db, user: _user, fields }) =>
  paged(
    db.warehouseProfitBills.filter(({ parentFinanceId }) => parentFinanceId === fields.parentFinanceId),
    fields,
  ),
)
