import { getData, postJson, type Reply } from '@/foundation/request'
import { getStorage } from '@/phone/storage'
import { queryOwnProfile } from '../ownProfile'
import {
  queryUserIndexSetting,
  updateUserIndexSetting,
  userIndexSettingOf,
} from '@/foundation/records/userIndexSetting'

export type Values = Record<string, string | number | null | undefined>

/** A record of which the editor changes one field. */
interface EditedRecord {
  /** Undefined when it could not be read. `id` is that of the page's query. */
  load(id?: string): Promise<Values | undefined>
  save(changed: Values, loaded: Values): Promise<Reply>
}

export const userHome: EditedRecord = {
  async load() {
    const profile = await queryOwnProfile()
    if (!profile || profile === 'visitor') return
    return { nickname: profile.userName, email: profile.email, mobile: profile.mobile }
  },
  save: (changed) =>
    postJson(
      'mobile' in changed ? '/client/userHome/updatePhone' : '/client/userHome/updateUserInfo',
      changed,
    ),
}

// The following are replaced whole.

export const userIndexSetting: EditedRecord = {
  load: () => queryUserIndexSetting(getStorage('userId')),
  save: (changed, loaded) => updateUserIndexSetting(userIndexSettingOf({ ...loaded, ...changed })),
}

const read = async (path: string, id?: string) => (await getData<Values>(path, { id })).data ?? undefined

export const userOrganize: EditedRecord = {
  load: (id) => read('/client/userOrganize/detail', id),
  save: (changed, loaded) => postJson('/client/userOrganize/update', { ...loaded, ...changed }),
}

export const userOrganizeSetting: EditedRecord = {
  load: () => read('/client/userOrganizeSetting/detail', getStorage('organizeId')),
  save: (changed, loaded) => postJson('/client/userOrganizeSetting/update', { ...loaded, ...changed }),
}
