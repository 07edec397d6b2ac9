/*
 * Holds the partner shops, the requests to change them and the rules on who may see a shop. The
 * seed mixes three applications of one user, in different states, with a bookshop that already
 * stands among the pavilions. The routes that take applications and changes build on the types,
 * `isApproved` and `tooBrief` from here.
 */
import { isBookshop, ownerTypes, warehouseTypes } from '@/foundation/records/bookWarehouse'
import { applicationStatus } from '@/partners/shared/applicationStatus'
import type { JoinApply } from '@/partners/shared/bookWarehouseJoinApply'
import { no } from '../framework/codes'
import { records, type Db } from '../framework/records'
import { daysFromNow } from '../framework/time'

export type Shop = JoinApply & { id: string; warehouseCode: string; joinApplyUserId: string; status: number }

declare module '../framework/records' {
  interface Db {
    /** Partner shops in every state of their application. */
    shops: Shop[]
    /** Change requests. */
    shopChanges: ShopChange[]
  }
}

export const changeStatus = { waiting: 1, accepted: 2 } as const

export interface ShopChange {
  warehouseCode: string
  status: (typeof changeStatus)[keyof typeof changeStatus]
}

const { approved, waiting, rejected } = applicationStatus

/**
 * The order matters, since ids, codes, photos and dates are counted from the index.
 */
const applications = [
  ['半亩书屋', '文化东路42号', waiting, '临街的小书店，以文学和社科类旧书为主。'],
  ['拾光咖啡书吧', '宽厚里街17号', rejected, '咖啡和书'],
  [
    '林间书店',
    '曲水亭街15号',
    approved,
    '开在老街泉水边的独立书店，每周六下午有读书会，欢迎带一本书来交换。',
  ],
] as const

records('shops', (db) => {
  // The applications borrow their region and position from the first pavilion; only the street
  // address is their own.
  const { province, city, county, provinceCode, cityCode, countyCode, latitude, longitude } = db.pavilions[0]!
  const region = { province, city, county, provinceCode, cityCode, countyCode, latitude, longitude }
  // `Object.assign` writes into the pavilion itself, so one object sits in both `db.pavilions` and
  // `db.shops`, and a change to this shop shows in pavilion queries too.
  const inService = Object.assign(db.pavilions.find(isBookshop)!, {
    id: 'JA100',
    joinApplyUserId: 'U1002',
    introduction: '住宅楼里的小书房，周末开门，欢迎来坐。',
    createTime: daysFromNow(-200),
  })
  // The second application, index 1, becomes JA102 with code 102, photos of pavilion-004 and a
  // creation time 13 days back.
  return [
    ...applications.map(([warehouse, address, status, introduction], index) => ({
      ...region,
      id: `JA${101 + index}`,
      warehouseCode: String(101 + index),
      warehouseType: warehouseTypes.bookshop,
      joinApplyUserId: 'U1001',
      ownerType: ownerTypes.user,
      ownerId: 'U1001',
      warehouseBookType: no,
      warehouse,
      address,
      status,
      introduction,
      contactNumber: `0531-8600210${index}`,
      workTime: '10:00-21:00',
      backImage: [1, 2, 3].map((photo) => `pavilion-00${index + 3}-${photo}`).join(),
      rejectionReason: status === rejected ? tooBrief : '',
      createTime: daysFromNow(-1 - index * 12),
    })),
    inService,
  ]
})

records('shopChanges', () => [])

/**
 * The shops' factory above reads this constant, so it may run only after the module has finished
 * loading.
 */
export const tooBrief = '店铺介绍过于简单，请补充到10个字以上后重新申请。'

/**
 * Every status but these two counts as approved, `inService` included; a new status would make a
 * shop public unless it is added here.
 */
export const isApproved = ({ status }: Shop) => status !== waiting && status !== rejected

/** An application is seen by its applicant only, an approved shop by everybody. */
export const visibleShop = (db: Db, warehouseCode: string, userId?: string) =>
  db.shops.find(
    (shop) => shop.warehouseCode === warehouseCode && (isApproved(shop) || shop.joinApplyUserId === userId),
  )
