import { imageAddress } from '@/foundation/format/images'
import { uploadFile } from '@/foundation/request/uploads'
import { appShare, shareTypes } from '@/foundation/share/appShare'
import { TIMELINE_SHARE_FALLBACK } from '@/foundation/share/share'
import { ownShareBookNo } from '@/foundation/share/shareCode'
import { addressOf } from '@/runtime/pages'

export interface SharedGroup {
  groupId: string
  groupName: string
  /** With two decimals; empty when the group could not be read. */
  minGroupPrice: string
}

const page = 'pagesknowledge/pages/groupDetails'

const titleOf = ({ groupName, minGroupPrice }: SharedGroup, sign = '') =>
  `${groupName}限时拼团${minGroupPrice && `，最低只要${sign}${minGroupPrice}元`}`

/** A page's answer when it is shared itself. */
export const groupShareContent = (group: SharedGroup, sign?: string) => ({
  title: titleOf(group, sign),
  path: addressOf(page, { from: 'share', id: group.groupId, inviterShareBookNo: ownShareBookNo() }),
})

/** Uploads the poster and sends the group's card to a chat. */
export async function shareGroup(group: SharedGroup, posterImg: string) {
  const [upload] = posterImg ? await uploadFile([posterImg]) : []
  // A failed upload has been reported already.
  if (posterImg && !upload) return
  const image = imageAddress(upload?.data?.imageId) || TIMELINE_SHARE_FALLBACK
  const path = addressOf(page, { from: 'share', inviterShareBookNo: ownShareBookNo(), id: group.groupId })
  // Not awaited: WeChat never answers when the user stays there.
  void appShare(shareTypes.card, path.slice(1), image, titleOf(group))
}
