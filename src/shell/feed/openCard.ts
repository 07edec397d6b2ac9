import type { ShellTab } from '@/foundation/navigation/back'
import { goRoute } from '@/foundation/navigation/navigation'
import { requireLogin } from '@/foundation/navigation/openLoggedIn'
import { showToast } from '@/runtime/overlays'
import { type PageAddress, outsideAddress, openPage } from '@/runtime/pages'
import { campaignTarget, followCampaign } from '../popups/campaignLink'
import type { FeedCard } from './feedCard'
import { feedTypes, type FeedType } from './homeWaterfall'

/** The page of each type, and the name under which it takes the id. */
const pages: Record<FeedType, [route: PageAddress, name: string]> = {
  1: ['/pagesActivity/pages/activeDetail', 'id'],
  2: ['/pageshome/pages/bookDetails', 'id'],
  3: ['/pageshome/pages/noteDetail', 'chuanid'],
  4: ['/pageshome/pages/bookReviewDetail', 'chuanbenid'],
  5: ['/pagesknowledge/pages/other/pictureDetail', 'chuanid'],
  6: ['/pagesknowledge/pages/other/shuzhaiDetail', 'chuanid'],
  7: ['/pagesclock/pages/readClockDetails', 'chuanid'],
  8: ['/pageshome/pages/bookDetails', 'id'],
  9: ['/pagesListening/listeningDetails', 'id'],
  10: ['/pagesPoints/pointsMall/mallDetails', 'id'],
  11: ['/pagesstudy/pages/productDetail', 'id'],
}

type ChangeTab = (tab: ShellTab) => void

/** Opens what a card of the feed stands for. */
export async function handleItemClick(card: FeedCard, changeTab: ChangeTab) {
  if (card.type === feedTypes.activity && card.extendFields.activitySource === 'operate')
    return openOperationActivity(card, changeTab)
  const page = pages[card.type]
  if (page) await openPage(page[0], { [page[1]]: card.id })
}

async function openOperationActivity({ extendFields }: FeedCard, changeTab: ChangeTab) {
  if (!requireLogin()) return
  const url = String(extendFields.url ?? '')
  const target = campaignTarget(url, extendFields.operationActivityId)
  const opened = target
    ? await followCampaign(target, changeTab)
    : url.startsWith('/') && (await goRoute(outsideAddress(url)))
  if (!opened) showToast('活动入口暂未配置')
}
