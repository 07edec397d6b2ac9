import { computed, ref, shallowRef } from 'vue'
import { latest } from '@/foundation/async/latest'
import { useAction } from '@/foundation/async/useAction'
import { useLeaving } from '@/foundation/navigation/useLeaving'
import { pictureIn } from '@/foundation/format/images'
import { getBase64, postJson } from '@/foundation/request'
import { envVersion } from '@/foundation/share/appShare'
import { isEnabled, type BookSmartLock } from '@/loans/shared/lock/bookSmartLock'
import { openLock } from '@/loans/shared/lock/openDoor'
import { hideLoading, showLoading, showModal, showToast } from '@/runtime/overlays'
import { onShow, onUnload, openPage, usePage } from '@/runtime/pages'
import { readLock, useLockSignal } from '../../common/openLock'
import { takenOnce } from '../../common/takenOnce'
import { qrFailure } from '../../labels/qrPicture'
import { bleAction, doorOpened } from './doorLock'
import { codesIn, isCabinetLock } from './smartLocks'
import { say } from '../../common/say'

/** Each is offered in one `status`. */
const lockActions = [
  { path: 'enable', name: '启用', icon: 'i-tabler-player-play', status: 3, ask: '确定要启用该数据么' },
  { path: 'disable', name: '停用', icon: 'i-tabler-player-pause', status: 1, ask: '确定要停用该数据么' },
  { path: 'cleanWareHouseCode', name: '删除', icon: 'i-tabler-trash', status: 3, ask: '确定要删除该数据么' },
] as const

export function useLockDetail() {
  const { warehouseCode, id = '' } = usePage().query
  const leave = useLeaving()
  const signal = useLockSignal()

  const lockForm = shallowRef<BookSmartLock>()
  const failed = ref(false)
  /** The menu is open. */
  const coverUp = ref(false)
  /** The picture of the door's code, while it is shown. */
  const teamShare = ref<string>()
  const actions = computed(() =>
    lockActions.filter(({ status }) => status === Number(lockForm.value?.status)),
  )

  const newest = latest()
  async function load() {
    failed.value = false
    const answer = await newest(readLock(id).then((lock) => ({ lock })))
    if (answer?.lock) lockForm.value = answer.lock
    else if (answer) failed.value = true
  }
  onShow(load)

  function editLock() {
    if (isEnabled(lockForm.value)) say('当前状态不可修改')
    else void openPage('/pagesmanagement/smartLock/lockAdd', { warehouseCode, id, workType: '1' })
  }

  const change = takenOnce((path: string) => postJson(`/client/applet/bookSmartLock/${path}`, { id }))

  const lockOptions = useAction(async ({ path, ask }: (typeof lockActions)[number]) => {
    if (path === 'enable' && !codesIn(lockForm.value?.bookLattices).length) return say('请先关联格子')
    if (!(await showModal({ title: '提示', content: ask }))) return
    const taken = await change(path)
    if (!taken) return
    if (taken === 'taken') say('操作成功')
    coverUp.value = false
    await (path === 'cleanWareHouseCode' ? leave() : load())
  })

  const openDoor = useAction(async (lock: BookSmartLock) => {
    if (isCabinetLock(lock)) return openLock(lock, signal)
    showLoading('开锁中')
    await bleAction({
      mac: lock.lockMacAddress,
      pwd: lock.lockMacPassword,
      secret: lock.lockMacSecret,
      action: '21',
      params: '',
      signal,
      callBack({ code, msg }) {
        hideLoading()
        void showModal({
          title: '开锁结果',
          content: code === doorOpened ? '开锁成功。' : msg,
          showCancel: false,
        })
      },
    })
  })
  onUnload(() => openDoor.busy.value && hideLoading())

  const getQcodeUrl = useAction(async () => {
    coverUp.value = false
    showLoading('图片加载中')
    const bytes = await getBase64('/client/applet/WechatApplet/getShareQRCode', {
      page: 'pagesmy/pages/deposit/selfhelp',
      scene: warehouseCode,
      env_version: envVersion(),
    })
    teamShare.value = pictureIn(bytes, 'image/jpeg')
    if (teamShare.value) hideLoading()
    else showToast(qrFailure)
  })

  return { lockForm, failed, coverUp, teamShare, actions, load, editLock, lockOptions, openDoor, getQcodeUrl }
}
