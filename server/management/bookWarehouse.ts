// A pavilion as its keeper reads and changes it.
import type { BookWarehouse } from '@/foundation/records/bookWarehouse'
import { get, post, refuse, type Call } from '../framework/routes'
import { isAdminOf, pavilionsOf } from '../organisations/members'
import { isKeeperOf, keeperOf, needKeeper } from './keepers'

type Field = keyof BookWarehouse
/**
 * The values are unknown because they come straight from the request body; `merge` turns them into
 * numbers or text.
 */
type Change = Partial<Record<Field, unknown>>

/**
 * The update route writes these names and silently ignores the rest of the body, so the pavilion's
 * code and owner can't be changed through it.
 */
const editable: Field[] = [
  'warehouse',
  'province',
  'city',
  'county',
  'provinceCode',
  'cityCode',
  'countyCode',
  'address',
  'addressFullName',
  'latitude',
  'longitude',
  'contactNumber',
  'workTime',
  'backImage',
  'shareVerifyType',
  'sharePrintlnType',
  'adviseReceivedBookClassification',
  'shareBookSubsidyAmount',
  'orderFetchType',
  'returnOrderFetchType',
  'latticeName',
  'bookFreeLatticeName',
  'showLatticeType',
  'privacyStatus',
  'findBookRegisterType',
  'allowOthersContactActivityType',
  'shareBookPositionImage',
  'borrowPositionImage',
  'returnPositionImage',
]
/**
 * None of these names is in `editable`, so the general update ignores them and they have a route
 * of their own.
 */
const places: Field[] = [
  'shareBookPositionType',
  'shareBookPosition',
  'borrowPositionType',
  'borrowBookPosition',
  'returnPositionType',
  'returnPositionLattice',
]

/** Takes over those of the fields that were sent; codes that come as text are kept as numbers. */
function merge({ db, user, fields, body }: Call<Change>, names: Field[]) {
  const pavilion = keeperOf(db, user, fields.warehouseCode)
  // Null counts as not sent, but an empty text is taken over and so clears a text field. The type
  // of the present value decides the conversion: where the pavilion holds 2, a sent '3' is stored
  // as 3.
  const change = names
    .filter((name) => body[name] !== undefined && body[name] !== null)
    .map((name) => [name, typeof pavilion[name] === 'number' ? Number(body[name]) : String(body[name])])
  // All values are converted before any is stored, so one bad number such as '12a' refuses the
  // whole change.
  if (change.some(([, value]) => Number.isNaN(value))) refuse('参数格式不正确')
  Object.assign(pavilion, Object.fromEntries(change))
}

get(
  '/client/applet/bookWarehouse/queryWithOutPage',
  ({ db, user, fields: { warehouseTypeArr, ownerId } }) => {
    // Comes before the keeper check because an organisation's admin need not keep a pavilion. The
    // type filter and the discounts below don't apply to this answer.
    if (isAdminOf(db, user.userId, ownerId)) return pavilionsOf(db, ownerId)
    needKeeper(user)
    const kept = db.pavilions.filter(
      ({ warehouseCode, warehouseType }) =>
        isKeeperOf(user, warehouseCode) &&
        (!warehouseTypeArr || warehouseTypeArr.split(',').includes(String(warehouseType))),
    )
    // Each row is a copy with the pavilion's discount laid over it. Without a discount `find`
    // gives undefined, and the spread adds nothing.
    return kept.map((pavilion) => ({
      ...pavilion,
      ...db.vipDiscounts.find(({ warehouseCode }) => warehouseCode === pavilion.warehouseCode),
    }))
  },
)

get('/client/applet/bookWarehouse/detail', ({ db, user, fields }) => keeperOf(db, user, fields.warehouseCode))

post<Change>('/client/applet/bookWarehouse/update', (call) => {
  const subsidy = Number(call.fields.shareBookSubsidyAmount)
  // Both ends are allowed: 5 passes and 5.01 is refused. An amount that wasn't sent comes out as 0
  // or NaN and passes either way, so updates of other fields go through.
  if (subsidy < 0 || subsidy > 5) refuse('补贴金额须在0到5元之间')
  merge(call, editable)
})

post<Change>('/client/applet/bookWarehouse/updateReturnPosition', (call) => merge(call, places))

post('/client/applet/bookWarehouse/clearPositionImg', ({ db, user, fields }) => {
  const pavilion = keeperOf(db, user, fields.warehouseCode)
  // '1' clears the picture for sharing and '2' the one for returning; any other value is refused
  // with nothing changed.
  if (fields.clearPositionType === '1') pavilion.shareBookPositionImage = ''
  else if (fields.clearPositionType === '2') pavilion.returnPositionImage = ''
  else refuse('参数格式不正确')
})
