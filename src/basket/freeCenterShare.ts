import { invitingPath } from '@/foundation/share/share'
import { store } from '@/foundation/store'
import type { ShareContent } from '@/runtime/pages'

/** What a reader sends to friends who are to help with a free-centre task. */
export const freeCenterShare = (id = ''): ShareContent => ({
  title: '书香相邀，快帮我点赞，福利来袭！',
  path: `${invitingPath()}&freeid=${encodeURIComponent(id)}`,
  imageUrl: `${store.imgUrl}/share/freeshare.png`,
})
