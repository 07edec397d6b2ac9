import { ref, shallowRef } from 'vue'
import { useAction } from '@/foundation/async/useAction'
import { sameUser } from '@/foundation/login/forThisUser'
import { requireLogin } from '@/foundation/navigation/openLoggedIn'
import { success } from '@/foundation/request'
import { showToast } from '@/runtime/overlays'
import { onShow } from '@/runtime/pages'
import { signedInUserId } from '@/foundation/records/followUser'
import {
  isOn,
  queryUserIndexSetting,
  updateUserIndexSetting,
  type DisplaySwitch,
  type UserIndexSetting,
} from '@/foundation/records/userIndexSetting'
import { uploadPicture } from '../uploadPicture'

/** The user's own display settings. Every change writes the whole record at once, so nobody else's may be shown. */
export function useCustomHome() {
  const setting = shallowRef<UserIndexSetting>()
  const failed = ref(false)

  // Reads and writes go one after the other, so that an older record never replaces a newer one.
  let queue: Promise<unknown> = Promise.resolve()
  let reading: Promise<unknown> = queue

  function load() {
    failed.value = false
    reading = queue = queue.then(async () => {
      // After a failure the old record is dropped too: the editor may have changed it meanwhile.
      const ownId = signedInUserId()
      setting.value = ownId ? await queryUserIndexSetting(ownId) : undefined
      failed.value = !setting.value
    })
  }
  onShow(load)
  const retry = () => requireLogin() && load()

  async function save(change: (before: UserIndexSetting) => Partial<UserIndexSetting>) {
    const mayGoOn = sameUser()
    await reading
    if (!setting.value || !mayGoOn()) return
    const record = (setting.value = { ...setting.value, ...change(setting.value) })
    queue = queue.then(
      async () => mayGoOn() && success(await updateUserIndexSetting(record)) && showToast('操作成功'),
    )
  }

  const flip = (names: readonly DisplaySwitch[]) =>
    save((before) => Object.fromEntries(names.map((name) => [name, isOn(before, name) ? '2' : '1'])))

  const pickBackground = useAction(async () => {
    const backgroundImage = await uploadPicture('nosuo')
    if (backgroundImage) await save(() => ({ backgroundImage }))
  })

  const removeBackground = () => save(() => ({ backgroundImage: '' }))

  return { setting, failed, retry, flip, pickBackground, removeBackground }
}
