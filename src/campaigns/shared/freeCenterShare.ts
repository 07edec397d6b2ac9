import { appShare, shareTypes } from '@/foundation/share/appShare'
import { invitingPath } from '@/foundation/share/share'
import { store } from '@/foundation/store'

/** What a reader sends to friends who are to help with a free-centre task. */
export const freeCenterShare = (id?: string | null) => ({
  title: '书香相邀，快帮我点赞，福利来袭！',
  path: `${invitingPath()}&freeid=${encodeURIComponent(id ?? '')}`,
  imageUrl: `${store.imgUrl}/share/freeshare.png`,
})

/** Sends that invitation to a chat. A new user who comes by it counts as a like. */
export function inviteToLike(id?: string | null) {
  const { title, path, imageUrl } = freeCenterShare(id)
  return appShare(shareTypes.card, path.slice(1), imageUrl, title)
}
