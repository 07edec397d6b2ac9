// The manager account behind a keeper's login: its pavilions, its menu and what waits for it.
import type { ManagerAccount } from '@/account/me/managerAccount'
import type { UserMenu } from '@/foundation/login/managerMenu'
import { isLoanIn } from '@/loans/shared/loanStatus'
import { get, post } from '../framework/routes'
import { isKeeperOf, needKeeper } from './keepers'

/** In the order of their codes, from 990101. */
const operations = [
  '送书',
  '取书',
  '配书',
  '还书核验',
  '共享核验',
  '共享上架',
  '图书管理',
  '书架管理',
  '图书录入',
  '图书借出',
  '到店借阅',
  '运营数据',
  '智能锁管理',
  '开门管理',
  '图书盘点',
  '书阁设置',
  '优享码',
  '书阁码',
  '帮助中心',
  '活动管理',
  '购书订单',
  '监控',
  '人员管理',
]

export const managerMenuOperationList = operations.map((operateName, index) => ({
  operateCode: String(990101 + index),
  operateName,
}))

post('/client/applet/user/userMenu', ({ user }): UserMenu[] => {
  needKeeper(user)
  return [{ menuCode: '9901', managerMenuOperationList }]
})

get('/client/applet/user/queryManagerAccountByLoginUser', ({ db, user }): ManagerAccount => {
  needKeeper(user)
  const { vipDiscountCode = '' } = db.vipDiscounts.find((code) => isKeeperOf(user, code.warehouseCode)) ?? {}
  return { name: user.userName, vipDiscountCode, belongWarehouseCode: user.keeps.join(',') }
})

get('/client/applet/bookWarehouse/queryAllManagerBookWarehouse', ({ db, user }) =>
  db.pavilions.filter(({ warehouseCode }) => isKeeperOf(user, warehouseCode)),
)

/** Loans whose books wait to be picked or checked. */
get(
  '/client//userOrganize/queryUserManagerOrganizeNeedExecNum',
  ({ db, user }) =>
    db.orderLoans.filter(
      (order) => isLoanIn(order, 'matching', 'returned') && isKeeperOf(user, order.warehouseCode),
    ).length,
)
