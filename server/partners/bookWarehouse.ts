/*
 * Takes a user's application for a shop, lets the same user change it or hand it over, and lists
 * what the user has. Applications and changes are answered at once and decided `reviewSeconds`
 * later by a timer that writes into the stored shop. Routes for an existing shop search only the
 * caller's own, so a foreign code is refused like an unknown one.
 */
import { warehouseTypes } from '@/foundation/records/bookWarehouse'
import { applicationStatus } from '@/partners/shared/applicationStatus'
import type { JoinApply } from '@/partners/shared/bookWarehouseJoinApply'
import { newId } from '../framework/ids'
import { get, paged, post, refuse, type Call } from '../framework/routes'
import { timeText } from '../framework/time'
import { changeStatus, isApproved, tooBrief, type Shop, type ShopChange } from './shops'

const reviewSeconds = 10

const required = ['warehouse', 'province', 'address', 'contactNumber', 'workTime'] as const
const optional = [
  'provinceCode',
  'cityCode',
  'countyCode',
  'city',
  'county',
  'latitude',
  'longitude',
  'introduction',
  'backImage',
  'personName',
  'personNumber',
  'personMail',
  'ownerType',
  'ownerName',
  'warehouseBookType',
  'warehouseNumRemark',
]

/** What an applicant may set; state and ownership are the server's. */
function entered(body: JoinApply): JoinApply {
  if (required.some((name) => !body[name])) refuse('店铺信息不完整')
  const names = [...required, ...optional]
  // Keys outside the two lists are dropped, so a body with `status` or `ownerId` can't approve or
  // reassign a shop.
  return Object.fromEntries(Object.entries(body).filter(([name]) => names.includes(name)))
}

const own = ({ db, user }: Call) => db.shops.filter((shop) => shop.joinApplyUserId === user.userId)
const ownShop = (call: Call, code: string) =>
  own(call).find(({ warehouseCode }) => warehouseCode === code) ?? refuse('店铺不存在或无权操作')

/** The reviewer turns down an introduction of fewer than ten characters. */
function review(shop: Shop, approved: number) {
  // An absent introduction passes, and so do exactly ten characters; the seeded '咖啡和书' has four
  // and would be turned down.
  const isTooBrief = !!shop.introduction && shop.introduction.length < 10
  Object.assign(shop, {
    status: isTooBrief ? applicationStatus.rejected : approved,
    rejectionReason: isTooBrief ? tooBrief : '',
  })
}

post<JoinApply>('/client/bookWarehouse/add', ({ db, user, body, server }) => {
  // The body is spread first so that the server's fields win. The code counts from the shops
  // present: with the four seeded ones the next is 104, so removing shops would make codes repeat.
  const shop: Shop = {
    ...entered(body),
    id: newId('JA'),
    warehouseCode: String(100 + db.shops.length),
    warehouseType: warehouseTypes.bookshop,
    joinApplyUserId: user.userId,
    ownerId: user.userId,
    status: applicationStatus.waiting,
    createTime: timeText(),
  }
  db.shops.unshift(shop)
  server.timers.after(reviewSeconds, () => review(shop, applicationStatus.approved))
  return { warehouseCode: shop.warehouseCode }
})

const changesOf = ({ db, fields }: Call, status: number) =>
  db.shopChanges.filter((change) => change.warehouseCode === fields.warehouseCode && change.status === status)

get('/client/bookWarehouseUpdateApply/query', (call) => {
  // Called for its refusal alone, since `changesOf` doesn't check whose shop it is.
  ownShop(call, call.fields.warehouseCode)
  return changesOf(call, Number(call.fields.status))
})

post<JoinApply>('/client/bookWarehouseUpdateApply/add', (call) => {
  const shop = ownShop(call, call.fields.warehouseCode)
  if (changesOf(call, changeStatus.waiting).length) refuse('已经有申请，不能再次提交')
  // A change needs all the required fields too. Its values live only in the timer's closure; the
  // stored record carries just code and status.
  const changes = entered(call.body)
  const change: ShopChange = { warehouseCode: shop.warehouseCode, status: changeStatus.waiting }
  call.db.shopChanges.push(change)
  if (shop.status === applicationStatus.rejected) shop.status = applicationStatus.waiting
  call.server.timers.after(reviewSeconds, () => {
    change.status = changeStatus.accepted
    // Merged before the review, which reads the new introduction. Optional fields left out keep
    // their old values, and a shop already approved keeps its status.
    Object.assign(shop, changes)
    if (!isApproved(shop)) review(shop, applicationStatus.inService)
  })
})

get('/client/bookWarehouse/queryBookWarehouseJoinApply', (call) => paged(own(call), call.fields))

get('/client/bookWarehouse/queryByUser', (call) =>
  paged(
    own(call).filter(({ status }) => String(status) === call.fields.status),
    call.fields,
  ),
)

get(
  '/client/bookWarehouseJoinApply/detail',
  (call) => own(call).find(({ id }) => id === call.fields.id) ?? refuse('申请不存在'),
)

post('/client/bookStoreJoinApply/transferStore', (call) => {
  // The field `id` carries a warehouse code here, not the shop's `id`.
  const shop = ownShop(call, call.fields.id)
  const { userId } = call.db.users.find((user) => user.userId === call.fields.ownerId) ?? refuse('用户不存在')
  if (!isApproved(shop)) refuse('店铺尚未通过审核')
  if (userId === shop.joinApplyUserId) refuse('不能移交给自己')
  // Both ids move together: `own` goes by `joinApplyUserId`, so the former holder loses access at
  // once.
  Object.assign(shop, { ownerId: userId, joinApplyUserId: userId })
})
