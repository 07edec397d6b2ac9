import { shellTabs } from '@/foundation/navigation/back'
import { type RoutePath, addressOf, type ShareContent, type ShareRequest } from '@/runtime/pages'

/** What a share button of the shell knows of its content. */
export interface SharedItem {
  id?: string
  from?: string
  points?: string | number
  special?: unknown
}

interface SharePlace {
  /** The shown tab. */
  state: number
  shareBookNo: string
  imgUrl: string
  /** The picture of the card that is open on the me tab. */
  poster?: string
}

/** Detail page and id parameter for each kind of shared item. */
export const postDetails: Record<string, [route: RoutePath, id: string]> = {
  tushuShare: ['pageshome/pages/bookReviewDetail', 'chuanbenid'],
  note: ['pageshome/pages/noteDetail', 'chuanid'],
  knowledge: ['pagesknowledge/pages/other/knowledgeDetail', 'chuanid'],
  shuDanShare: ['pagesmy/pages/other/shuDanDetail', 'id'],
  picture: ['pagesknowledge/pages/other/pictureDetail', 'id'],
  shuzhai: ['pagesknowledge/pages/other/shuzhaiDetail', 'id'],
}

/** The shell's chat share content; undefined means the app's default. Every path carries the inviter. */
export function shareAnswer(
  { from: origin, data = {} }: ShareRequest<SharedItem>,
  { state, shareBookNo, imgUrl, poster }: SharePlace,
): ShareContent | undefined {
  const { id = '', from = '', points, special } = data
  const inviter = { inviterShareBookNo: shareBookNo }
  const home = { title: 'Pagora', path: addressOf('pages/index/index', inviter) }

  if (id === 'points') {
    const title = `我刚刚获得了${points ?? ''}积分，连续打卡福利更多，快来一起领好礼吧！`
    return { ...home, title, imageUrl: `${imgUrl}/myImg/share_06.png` }
  }
  if (state === shellTabs.me && poster) return { ...home, imageUrl: poster }
  if ((state === shellTabs.home || state === shellTabs.mall) && origin === 'button') {
    if (from === 'picture' && special) return home
    const [route, key] = postDetails[from] ?? []
    if (!route || !key) return undefined
    return { title: 'Pagora', path: addressOf(route, { from: 'share', [key]: id, ...inviter }) }
  }
  if (state === shellTabs.home && from === 'freeCenter') {
    return {
      title: '书香相邀，快帮我点赞，福利来袭！',
      path: addressOf('pages/index/index', { ...inviter, freeid: id }),
      imageUrl: `${imgUrl}/share/freeshare.png`,
    }
  }
  return home
}
