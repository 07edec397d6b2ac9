import type { Pavilion } from '@/foundation/records/bookWarehouse'
import { refreshProfile } from '@/foundation/records/user'
import { store } from '@/foundation/store'
import { getStorage, removeStorage, setStorage } from '@/phone/storage'
import { openPage } from '@/runtime/pages'

/** Opens a fresh share form; with `organizePageId` it offers only the pavilions of that page. */
export function startShare(receiver?: Pavilion, organizePageId?: string) {
  for (const key of ['prePage', 'warseAddress', 'organizeId'] as const) removeStorage(key)
  store.setValue('jointlyOrganizate', undefined)
  if (receiver) setStorage('warseAddress', receiver)
  void keepProfile()
  return openPage('/pagesshare/pages/shareAd', { organizePageId })
}

async function keepProfile() {
  const profile = await refreshProfile()
  // Merged, because the profile lacks some fields of the login record.
  if (profile)
    setStorage('userMessage', { ...getStorage('userMessage'), ...profile, nickName: profile.userName ?? '' })
}
