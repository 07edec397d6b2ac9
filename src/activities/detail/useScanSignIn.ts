import { computed, ref } from 'vue'
import { useAction } from '@/foundation/async/useAction'
import { showAuthTipModal } from '@/foundation/device/authorize'
import { requireLogin } from '@/foundation/navigation/openLoggedIn'
import { scanCode } from '@/phone/scanner'
import { getStorage, setStorage } from '@/phone/storage'
import { showToast } from '@/runtime/overlays'
import { openPage } from '@/runtime/pages'
import { cameraAllowed } from '@/shell/scan/scanDispatch'
import { readCode } from '@/shell/scan/scannedCode'

/** The scene of a sign-in code; nothing for any other text. */
function signInScene(text: string) {
  const code = readCode(text.trim(), ['page'])
  if (code?.kind !== 'page' || code.route !== 'pagesActivity/pages/activeSignIn') return
  return new URLSearchParams(code.address.split('?')[1]).get('scene') || undefined
}

const permessage = { title: '相机权限使用说明', describe: '实现您扫描签到码进行签到功能' }

/**
 * Scans the organiser's code and opens the sign-in page. `<permission-nav v-bind="cameraPurpose">` tells what for while
 * the camera is first asked for.
 */
export function useScanSignIn() {
  const perShow = ref(false)
  const scanSignIn = useAction(async () => {
    if (!requireLogin() || !(await showAuthTipModal('android.permission.CAMERA'))) return
    perShow.value = !getStorage('permissionCamera')
    if (!(await cameraAllowed().finally(() => (perShow.value = false)))) return
    const text = await scanCode()
    if (text === undefined) return setStorage('permissionCamera', 2)
    const scene = signInScene(text)
    if (scene) await openPage('/pagesActivity/pages/activeSignIn', { scene })
    else showToast('请扫描正确的签到码')
  })
  return { scanSignIn, cameraPurpose: computed(() => ({ visible: perShow.value, permessage })) }
}
