import { store } from '@/foundation/store'
import { onShareAppMessage, onShareTimeline, onShow, usePage } from '@/runtime/pages'
import { preserveBenefitInviter } from '../entry'
import { useCouponCampaign } from './useCouponCampaign'

/** The life of a page in one of the older layouts. They ask nothing for a visitor, whose button leads to the login. */
export function useOlderCampaign() {
  const { query } = usePage()
  preserveBenefitInviter(query)
  const campaign = useCouponCampaign(query.id, { older: true })
  if (!store.loginStatus) campaign.state = 'open'
  onShow(() => store.loginStatus && campaign.load())
  onShareAppMessage(campaign.chatShare)
  onShareTimeline(campaign.timelineShare)
  return { campaign, id: query.id, scene: query.from ? 1 : 0 }
}
