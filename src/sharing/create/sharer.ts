import { belongsToOrganisation, isMembersOnly, type Pavilion } from '@/foundation/records/bookWarehouse'
import type { Sparse } from '@/foundation/records/sparse'
import type { Code } from '@/foundation/status/orderStates'
import { store } from '@/foundation/store'
import { getStorage } from '@/phone/storage'

/** On whose behalf books are shared: an organisation, or the user under the id `ownEntry`. */
type Sharer = Sparse<{
  id: string
  organizeName: string
  logo: string
  /** 1 an organisation, 2 the user */
  ownerType: Code
  organizeType: Code
}>

export const ownEntry = 'ziji'

export const sharer = () => (store.jointlyOrganizate || undefined) as Sharer | undefined

/** Outside an organisation's pages, one that was chosen earlier no longer counts. */
export function dropStaleSharer() {
  if (!getStorage('organizeId')) store.setValue('jointlyOrganizate', undefined)
}

/** The form shares in the name of organisations of type 1 only. */
export const isSharingOrganize = () => Number(sharer()?.organizeType) === 1
export const sharingOrganizeId = () => (isSharingOrganize() && sharer()?.id) || ''

/** The photo steps go by the owner type instead. */
export const isOrganizeOwner = () => belongsToOrganisation(sharer())

export const organizeRemark = (pavilion?: Pavilion) =>
  isMembersOnly(pavilion) ? '组织共享，本书阁自有图书共享' : '组织共享'
