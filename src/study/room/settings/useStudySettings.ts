import { ref, shallowRef } from 'vue'
import { useAction } from '@/foundation/async/useAction'
import { sameUser } from '@/foundation/login/forThisUser'
import { postJson, success } from '@/foundation/request'
import { uploadFile } from '@/foundation/request/uploads'
import { showLoading, showModal, showToast } from '@/runtime/overlays'
import { openPage } from '@/runtime/pages'
import {
  deliverySaveFailure,
  saveDeliverySettings,
  type DeliveryPreference,
} from '../../common/deliveryPreference'
import { studyPlatform } from '../../common/studyPlatform'
import { getMyStudy, isRestricted, type PersonalBookstore } from '../../shared/personalBookstore'
import { chooseBusinessStatus, postBusinessStatus } from '../owner'
import { profileOf } from './studyProfile'

const pictureMessages = { avatarImageId: '头像已更新', backgroundImageId: '背景图已更新' }

/** The study as the server last had it, and its changes. A value is shown only once the server has taken it. */
export function useStudySettings() {
  const bookstore = shallowRef<PersonalBookstore>()
  const loadError = ref('')
  let savedChanges = 0
  let queue: Promise<unknown> = Promise.resolve()

  const load = useAction(async () => {
    loadError.value = ''
    const before = savedChanges
    const reply = await getMyStudy()
    // A stale response must not put back what was changed meanwhile.
    if (before !== savedChanges) return
    if (success(reply) && reply.data) bookstore.value = reply.data
    else loadError.value = '书房信息加载失败，请重试'
  })

  /** An update carries the whole profile, so each change waits for the record that the one before it returns. */
  function inTurn<T>(send: () => Promise<T>) {
    const mayGoOn = sameUser()
    const sent = queue.then(async () => mayGoOn() && send())
    queue = sent.catch(() => undefined)
    return sent
  }

  /** Takes the returned record; without one, the change itself. */
  function apply(record: PersonalBookstore | null | undefined, change?: PersonalBookstore) {
    savedChanges++
    bookstore.value = record?.id ? record : { ...bookstore.value, ...change }
  }

  const saveBookstore = (change: PersonalBookstore, message: string) =>
    inTurn(async () => {
      const profile = profileOf({ ...bookstore.value, ...change })
      const reply = await postJson<PersonalBookstore>(
        '/client/personalBookstore/update',
        profile,
        'organizeNo',
      )
      if (!success(reply)) {
        void load()
        return false
      }
      apply(reply.data, change)
      showToast(message, { icon: 'success' })
      return true
    })

  const savePhone = (mobile: string, code: string) =>
    inTurn(async () => {
      const reply = await postJson<PersonalBookstore>('/client/personalBookstore/contactMobile', {
        mobile,
        code,
      })
      if (success(reply)) apply(reply.data, { contactMobile: mobile })
      return success(reply)
    })

  async function changePicture(field: keyof typeof pictureMessages) {
    const { value: [file] = [] } = await studyPlatform.chooseImage()
    if (!file) return
    showLoading('上传中')
    const [stored] = await uploadFile([file.path])
    if (!stored) return
    if (!stored.data?.imageId) return showToast('图片上传失败')
    await saveBookstore({ [field]: stored.data.imageId }, pictureMessages[field])
  }

  async function offerAppeal() {
    const content = '当前营业状态由平台风控限制，请查看处理原因或提交申诉。'
    if (await showModal({ title: '书房已受限', content, confirmText: '查看处理' }))
      await openPage('/pagesstudy/pages/roomStatus')
  }

  const changeStatus = useAction(async () => {
    if (isRestricted(bookstore.value)) return offerAppeal()
    const businessStatus = await chooseBusinessStatus()
    if (!businessStatus) return
    await inTurn(async () => {
      const reply = await postBusinessStatus(businessStatus)
      if (!success(reply)) return showToast(reply.resultDes || '营业状态更新失败')
      apply(undefined, { businessStatus })
      showToast('营业状态已更新', { icon: 'success' })
    })
  })

  const deliveryVisible = ref(false)

  function openDelivery() {
    if (load.busy.value) showToast('请等待书房信息加载完成')
    else deliveryVisible.value = true
  }

  const saveDelivery = useAction((wanted: DeliveryPreference) =>
    inTurn(async () => {
      const { study, choice } = await saveDeliverySettings(wanted)
      if (!choice) return showToast(deliverySaveFailure)
      apply(study)
      deliveryVisible.value = false
      showToast('发货方式已保存', { icon: 'success' })
    }),
  )

  return {
    bookstore,
    loadError,
    load,
    saveBookstore,
    savePhone,
    changePicture,
    changeStatus,
    deliveryVisible,
    openDelivery,
    saveDelivery,
  }
}
