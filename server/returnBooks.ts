// From the reader's hands back to a pavilion, where the books wait for their check.
import { numadd } from '@/foundation/money'
import { records, type Db } from './framework/records'
import { get, paged, post, refuse, type Call } from './framework/routes'
import { timeText } from './framework/time'
import { overdueFee, ownLoans } from './loanFees'
import { collect } from './orderLoan'
import { findPavilions } from './pavilions'
import { copyOf } from './records/copies'
import type { OrderLoan } from './records/loans'
import { pavilionOf } from './records/pavilions'

declare module './framework/records' {
  interface Db {
    /** Codes of pavilions that take each other's books back. */
    returnGroups: string[][]
  }
}

records('returnGroups', () => [
  ['001', '002', '003', '004', '007'],
  ['006', '010'],
])

/** The pavilions in service to which the books of one can be brought, itself first. */
function returnGroupOf(db: Db, warehouseCode: string) {
  const others = db.returnGroups.find((codes) => codes.includes(warehouseCode)) ?? []
  return [...new Set([warehouseCode, ...others])]
    .map((code) => pavilionOf(db, code))
    .filter((pavilion) => pavilion?.status === 1)
}

get('/client/bookWarehouse/queryWarehouseReturnGroupByWarehouseCode', ({ db, fields }) =>
  paged(returnGroupOf(db, fields.warehouseCode), fields),
)

/** The first public one. */
get('/client/bookWarehouse/queryCenterWarehouseByRegionId', ({ db, fields }) =>
  findPavilions(db, fields).find(({ warehouseType }) => warehouseType <= 3),
)

get('/client/bookLattice/query', ({ db, fields }) =>
  paged(
    db.lattices.filter(({ warehouseCode }) => warehouseCode === fields.warehouseCode),
    fields,
  ),
)

get('/client/bookLattice/detail', ({ db, fields }) =>
  db.lattices.find(({ latticeCode }) => latticeCode === fields.latticeCode),
)

get('/client/bookShelf/detail', ({ db, fields }) =>
  db.shelves.find(({ shelfCode }) => shelfCode === fields.shelfCode),
)

type Received = Partial<OrderLoan>

/** What a return at a pavilion makes of the order: refused where its keeper or a photo would have to vouch for it. */
function atPavilion({ db, fields }: Call, order: OrderLoan): Received {
  const { returnWarehouseCode, returnUserPhotoImageId } = fields
  const group = returnGroupOf(db, order.warehouseCode)
  const pavilion = pavilionOf(db, returnWarehouseCode)
  if (pavilion?.status !== 1 || (group.length && !group.includes(pavilion))) refuse('该书阁不可还书')
  if (pavilionOf(db, order.warehouseCode)?.returnOrderFetchType === 2) {
    if (!isWrittenOff(db, order.id)) refuse('请核销之后再进行还书')
  } else if (!db.uploads.has(returnUserPhotoImageId)) refuse('请拍摄已放入的图书')
  return { status: 7, returnWarehouseCode, returnUserPhotoImageId }
}

const isWrittenOff = (db: Db, orderId: string) =>
  db.savedCodes.some(
    ({ used, data }) =>
      used && data.orderId === orderId && Number(data.orderType) === 1 && Number(data.orderFetchType) === 2,
  )

function byCourier({ db, user, fields }: Call): Received {
  const from =
    db.addresses.find(({ id, userId }) => id === fields.addressId && userId === user.userId) ??
    refuse('请添加地址')
  return {
    status: 5,
    returnAddress: [from.province, from.city, from.county, from.address].join(''),
    returnAddressPerson: from.name,
    returnAddressPhone: from.mobile,
  }
}

/** Books that change their pavilion leave their lattice to others and get one where they are now. */
function moveCopies(db: Db, { id, returnWarehouseCode }: OrderLoan) {
  const pavilion = pavilionOf(db, returnWarehouseCode)
  const lattice = db.lattices.find(
    ({ warehouseCode, capacityMaxType }) => warehouseCode === returnWarehouseCode && capacityMaxType === '1',
  )
  if (!pavilion || !lattice) return
  for (const { loanOrderId, bookItemId } of db.loanOrderItems) {
    const copy = loanOrderId === id && copyOf(db, bookItemId)
    if (copy && copy.warehouseId !== returnWarehouseCode)
      Object.assign(copy, {
        warehouseId: returnWarehouseCode,
        openCityId: pavilion.openCityId,
        latticeId: lattice.latticeCode,
      })
  }
}

/** A return and the fee for its delay are one step: unpaid, the books stay on loan. Members-only pavilions take none. */
function giveBack(call: Call, payMethod: 1 | 2) {
  const { db, user, fields } = call
  const order = ownLoans(db, user, fields.orderId)[0]!
  if (order.status !== 4) refuse('当前订单不可还书')
  const received = Number(fields.returnCollectType) === 2 ? byCourier(call) : atPavilion(call, order)
  const free = pavilionOf(db, received.returnWarehouseCode ?? '')?.warehouseType === 4
  const fee = overdueFee(db, user, order, fields.shareBeanFlag)
  return collect(db, {
    user,
    payMethod,
    amount: free ? 0 : fee.totalPay,
    beans: free ? 0 : fee.shareBeanCount,
    isOpen: () => order.status === 4,
    done() {
      const paid = free ? 0 : fee.overdueFee
      Object.assign(order, received, {
        orderType: 2,
        returnStart: timeText(),
        overdueFee: Number(numadd(order.overdueFee, paid)),
      })
      moveCopies(db, order)
    },
  })
}

post('/client/orderLoan/addByOrder', (call) => giveBack(call, 1))
post('/client/orderLoan/returnOrderRemainingPay', (call) => giveBack(call, 2))

/** The sharer has brought the books of a share order; the pavilion looks for them next. */
get('/client/bookShare/userConfirmShareBookArrive', ({ db, user, fields: { shareId } }) => {
  const share = db.bookShares.find(({ id, ownerId }) => id === shareId && ownerId === user.userId)
  if (!share) refuse('共享订单不存在')
  if (share.status !== 2) refuse('当前订单不可送书')
  share.status = 14
})
