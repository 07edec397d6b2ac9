import { watch } from 'vue'
import { drawGroupPoster } from '@/campaigns/shared/groupPoster'
import { groupShareContent, shareGroup, type SharedGroup } from '@/campaigns/shared/groupShare'
import { useAction } from '@/foundation/async/useAction'
import { imageIds } from '@/foundation/format/images'
import { fixed } from '@/foundation/money'
import type { Sparse } from '@/foundation/records/sparse'
import { getData } from '@/foundation/request'
import { defaultShareContent } from '@/foundation/share/share'
import { showToast } from '@/runtime/overlays'
import { onShareAppMessage } from '@/runtime/pages'
import { useLocalFile } from '@/sharecards/kit/useLocalFile'
import type { GroupActivity } from '@/shell/cards/groupActivity'

/** Invites friends to the group of a paid order. The poster is drawn beforehand; a tap waits for it. */
export function useGroupShare(orderId: string, isPaid: () => boolean) {
  const posterImg = useLocalFile()
  let prepared: Promise<SharedGroup | undefined> | undefined

  async function prepare(): Promise<SharedGroup | undefined> {
    if (!orderId) return
    const order = await getData<Sparse<SharedGroup>>('/client/orderNew/detail', { orderId })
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
    return { ...groupShareContent(group, '¥'), imageUrl: posterImg.value }
  })

  return useAction(async () => {
    const group = (await prepared) ?? (await (prepared = prepare()))
    if (!group) return showToast('分享失败', { duration: 2000 })
    await shareGroup(group, posterImg.value)
  })
}
