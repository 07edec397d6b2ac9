import { ref, shallowRef } from 'vue'
import { briefly } from '@/foundation/async/briefly'
import { createdOnce } from '@/foundation/async/createdOnce'
import { useAction } from '@/foundation/async/useAction'
import type { Pavilion } from '@/foundation/records/bookWarehouse'
import { isAnswered, success } from '@/foundation/request'
import { uploadFile } from '@/foundation/request/uploads'
import { getStorage, removeStorage, setStorage } from '@/phone/storage'
import { showModal, showToast } from '@/runtime/overlays'
import { onShow, onUnload, openPage, topPage, usePage } from '@/runtime/pages'
import { addShare, type NewShare } from '../../shared/bookShare'
import { useEstimates } from '../form/useEstimates'
import { shareMode } from '../shareMode'
import { isOrganizeOwner, sharer } from '../sharer'

/** What the earlier steps have left in storage. */
export const readDraft = () => ({
  num: Number(getStorage('num')) || 0,
  photo: getStorage('nphotopai')?.[0],
  resellSwitch: !!getStorage('resellSwitch'),
  remark: getStorage('prePage')?.remark ?? '',
  pavilion: getStorage('warseAddress') as (Pavilion & { mobile?: string }) | undefined,
  address: getStorage('shareAddress'),
  byCourier: Number(getStorage('shareDeliveryType')) === 1,
})

const courierQuestion = { title: '发起共享', content: '请注意，快递取书后请您及时前往我的订单支付快递费用' }

const add = createdOnce((share: NewShare) => addShare(share, 'organizeNo'))

/** The photo that was uploaded last: with another id the same share would pass for a new one. */
let stored: { path: string; id: string } | undefined

/** Undefined after a failed upload, which has been toasted. */
async function photoId(path: string) {
  if (stored?.path === path) return stored.id
  const [reply] = await uploadFile([path])
  const id = reply?.data?.imageId
  if (id) stored = { path, id }
  return id
}

export function useShareConfirm() {
  const page = usePage()
  const mode = shareMode(page.query.fromtype)
  const draft = shallowRef(readDraft())
  const { estimates, getTransFeeRule } = useEstimates()
  const estimating = ref(true)

  onShow(() => {
    const { num, byCourier, pavilion } = (draft.value = readDraft())
    const estimated = briefly(getTransFeeRule(num, byCourier ? undefined : pavilion?.warehouseCode))
    void estimated.then(() => (estimating.value = false))
  })
  onUnload(() => removeStorage('shareIdcun'))

  const submit = useAction(async () => {
    const { num, photo, resellSwitch, remark, pavilion, address, byCourier } = draft.value
    if (getStorage('shareIdcun')?.tradeNo) return
    if (!photo) return showToast('请拍摄需要共享的图书')
    if (byCourier && !(await showModal(courierQuestion))) return
    setStorage('hehe', '3')
    const shareImage = await photoId(photo)
    if (!shareImage) return
    const reply = await add({
      shareImage,
      shareBookNo: num,
      collectType: byCourier ? 2 : 1,
      secondHandBookType: resellSwitch || mode.isResale ? 1 : 2,
      organizeId: (isOrganizeOwner() && sharer()?.id) || '',
      warehouseCode: pavilion?.warehouseCode ?? undefined,
      addressId: address?.id,
      remark,
      mobile: byCourier ? undefined : pavilion?.mobile,
    })
    // Neither says that the share was refused.
    if (!isAnswered(reply)) return
    // Left behind by a closed page, the courier's reply would keep the next share from being sent.
    if (topPage() !== page) return
    if (byCourier) setStorage('shareIdcun', reply.data ?? undefined)
    const payStatus = success(reply) ? (byCourier ? 1 : undefined) : 2
    await openPage('/pagesshare/pages/shareSubmit', { fromtype: mode.fromtype, payStatus })
  })

  return { mode, draft, estimates, estimating, submit }
}
