import { defaultShareContent } from '@/foundation/share/share'
import { ownShareBookNo } from '@/foundation/share/shareCode'
import { store } from '@/foundation/store'
import { onShareAppMessage, onShareTimeline } from '@/runtime/pages'
import { shareAnswer, type SharedItem } from '../cards/shareAnswer'
import type { MeContent } from './tabContents'

const openPoster = (me?: MeContent) =>
  me?.titleshow ? me.titleShare1?.posterImg : me?.shareshow ? me.rankShare1?.posterImg : undefined

/** Registers the shell's share handlers. `onPoints` runs when the points dialog is shared. */
export function useShellShare(state: () => number, me: () => MeContent | undefined, onPoints: () => void) {
  onShareAppMessage<SharedItem>((request) => {
    if (request.data?.id === 'points') onPoints()
    const place = {
      state: state(),
      shareBookNo: ownShareBookNo(),
      imgUrl: store.imgUrl,
      poster: openPoster(me()),
    }
    return shareAnswer(request, place) ?? defaultShareContent()
  })

  onShareTimeline(() => ({
    title: 'Pagora',
    query: `inviterShareBookNo=${encodeURIComponent(ownShareBookNo())}`,
  }))
}
