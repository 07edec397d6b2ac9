import { ref } from 'vue'
import { onPermissionRequest } from '@/phone/permissions'
import { deviceBrand } from '@/phone/system'
import { showModal } from '@/runtime/overlays'
import { onUnload } from '@/runtime/pages'

/** For `<permission-nav>`: says what the storage permission is for while Android asks for it. */
export function useStorageExplanation() {
  const visible = ref(false)
  const permessage = {
    title: '存储权限说明',
    describe: '便于您使用该功能进行图片存储功能，请您确认授权，否则无法使用该功能',
  }
  let dropped = false

  const stop = onPermissionRequest(async (permission, request) => {
    const isStorage = permission.endsWith('EXTERNAL_STORAGE')
    visible.value = isStorage && !dropped
    const answer = await request.catch(() => undefined)
    visible.value = false
    // These phones never ask a second time, so there is nothing left to explain.
    if (!answer || answer === 'granted' || (await deviceBrand()) !== 'huawei') return
    dropped ||= isStorage
    void showModal({ content: '权限已经被拒绝，请前往设置中开启', showCancel: false })
  })
  onUnload(stop)

  return { visible, permessage }
}
