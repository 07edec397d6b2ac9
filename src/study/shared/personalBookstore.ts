import type { Amount } from '@/foundation/money'
import type { Sparse } from '@/foundation/records/sparse'
import { getData, type Flag } from '@/foundation/request'
import type { Code } from '@/foundation/status/orderStates'
import type { Listing } from '@/shell/cards/studyListing'

/** A user's own second-hand shop, the personal study. A record without `id` stands for none. */
export type PersonalBookstore = Sparse<{
  id: string
  ownerUserId: string
  bookstoreName: string
  avatarImageId: string
  /** Some replies carry the logo under these names. */
  avatar: string
  avatarUrl: string
  backgroundImageId: string
  introduction: string
  contactMobile: string
  addressId: Code
  /** The address for pick-ups and returns; `regionId` is its district. */
  provinceCode: Code
  cityCode: Code
  regionId: Code
  regionLabel: string
  addressDetail: string
  longitude: Code
  latitude: Code
  /** 1 open (also when missing), 2 resting, 3 closed */
  businessStatus: Code
  /** 1 normal (also when missing); above 1 the owner is restricted, at 3 it is hidden from buyers too */
  riskStatus: Code
  /** Missing or 1: it may trade. */
  status: Code
  /** 0 to 10; 0 without a rating */
  ratingScore: Code
  ratingCount: Code
  onSaleCount: Code
  completedOrderCount: Code
  defaultDeliveryType: Code
  defaultFreightType: Code
  defaultFixedFreight: Amount
}>

export type StudyState = 'closed' | 'restricted' | 'resting' | 'active'

/** The state as the owner's pages show it. */
export function roomStatusOf(study?: PersonalBookstore | null): StudyState {
  const business = Number(study?.businessStatus)
  if (business === 3) return 'closed'
  if (Number(study?.riskStatus) > 1) return 'restricted'
  return business === 2 ? 'resting' : 'active'
}

/** The user's own study; a success without `data` means there is none. */
export const getMyStudy = (flag: Flag = 'wutip') =>
  getData<PersonalBookstore>('/client/personalBookstore/my', {}, flag)

export type PublicStudy = Sparse<{ bookstore: PersonalBookstore; listings: Listing[]; distanceKm: Amount }>

export const getPublicStudy = (bookstoreId: string) =>
  getData<PublicStudy>('/client/personalBookstore/publicDetail', { bookstoreId }, 'wutip')
