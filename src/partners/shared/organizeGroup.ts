import type { Sparse } from '@/foundation/records/sparse'
import { get, getData } from '@/foundation/request'

/** An organisation that accepts donated books. */
export type OrganizeGroup = Sparse<{ id: string | number; name: string; logo: string }>

/** Where donated books are brought. */
export type DropOffPoint = Sparse<
  Record<'name' | 'province' | 'city' | 'county' | 'address' | 'contactNumber' | 'serviceTime', string> & {
    id: string | number
    latitude: number
    longitude: number
  }
>

export interface OrganizeGroupDonation {
  bookNum: number
  /** 1 personal, 2 to a group */
  organizeType: 1 | 2
  /** The photo of the books. */
  qualifiedImg: string
  organizeId?: OrganizeGroup['id']
  organizeName?: OrganizeGroup['name']
  /** None where there is no point. */
  addressId: DropOffPoint['id']
}

export const queryGroups = () => get<OrganizeGroup[]>('/client/organizeGroup/queryWithOutPage')

export const queryPersonAddress = () => get<DropOffPoint[]>('/client/organizeGroupAddress/queryPersonAddress')

/** Without the flag the user's current organisation would take the group's place in `organizeId`. */
export const queryGroupAddress = (organizeId: OrganizeGroup['id']) =>
  getData<DropOffPoint[]>('/client/organizeGroupAddress/queryWithOutPage', { organizeId }, 'organizeNo')
