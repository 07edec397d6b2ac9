import { watch } from 'vue'
import { useAction } from '@/foundation/async/useAction'
import { imageAddress, imageIds } from '@/foundation/format/images'
import { fixed } from '@/foundation/money'
import type { Sparse } from '@/foundation/records/sparse'
import { getData } from '@/foundation/request'
import { uploadFile } from '@/foundation/request/uploads'
import { appShare } from '@/foundation/share/appShare'
import { defaultShareContent, TIMELINE_SHARE_FALLBACK } from '@/foundation/share/share'
import { getStorage } from '@/phone/storage'
import { showToast } from '@/runtime/overlays'
import { onShareAppMessage } from '@/runtime/pages'
import { useLocalFile } from '@/sharecards/kit/useLocalFile'
import type { GroupActivity } from '@/shell/cards/groupActivity'
import { drawGroupPoster } from './groupPoster'

interface GroupData {
  groupId: string
  groupName: string
  /** With two decimals; empty when the group could not be read. */
  minGroupPrice: string
}

const groupPage = 'pagesknowledge/pages/groupDetails?from=share'
const inviter = () => `inviterShareBookNo=${encodeURIComponent(getStorage('userMessage')?.shareBookNo ?? '')}`
const idOf = ({ groupId }: GroupData) => `id=${encodeURIComponent(groupId)}`
const titleOf = ({ groupName, minGroupPrice }: GroupData, sign = '') =>
  `${groupName}限时拼团${minGroupPrice && `，最低只要${sign}${minGroupPrice}元`}`

/** Invites friends to the group of a paid order. The poster is drawn beforehand; a tap waits for it. */
export function useGroupShare(orderId: string, isPaid: () => boolean) {
  const posterImg = useLocalFile()
  let prepared: Promise<GroupData | undefined> | undefined

  async function prepare(): Promise<GroupData | undefined> {
    if (!orderId) return
    const order = await getData<Sparse<GroupData>>('/client/orderNew/detail', { orderId })
    const { groupId, groupName } = order?.data ?? {}
    if (!groupId) return
    const group = (await getData<Sparse<GroupActivity>>('/client/groupActivity/detail', { id: groupId }))
      ?.data
    const minGroupPrice = group?.minGroupPrice == null ? '' : fixed(group.minGroupPrice)
    if (group)
      posterImg.value = await drawGroupPoster(imageIds(group.categoryImages), minGroupPrice).catch(() => '')
    return { groupId, groupName: groupName ?? '', minGroupPrice }
  }
  watch(isPaid, (paid) => paid && (prepared = prepare()), { immediate: true })

  onShareAppMessage(async () => {
    const group = await prepared
    if (!group) return defaultShareContent()
    return {
      title: titleOf(group, '¥'),
      path: `/${groupPage}&${idOf(group)}&${inviter()}`,
      imageUrl: posterImg.value,
    }
  })

  return useAction(async () => {
    const group = (await prepared) ?? (await (prepared = prepare()))
    if (!group) return showToast('分享失败', { duration: 2000 })
    const [upload] = posterImg.value ? await uploadFile([posterImg.value]) : []
    const image = imageAddress(upload?.data?.imageId) || TIMELINE_SHARE_FALLBACK
    // Not awaited: WeChat never answers when the user stays there.
    void appShare(5, `${groupPage}&${inviter()}&${idOf(group)}`, image, titleOf(group))
  })
}
