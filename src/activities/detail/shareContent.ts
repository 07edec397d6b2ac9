import { imageAddress } from '@/foundation/format/images'
import { signedInUserId } from '@/foundation/records/followUser'
import { prepareTimelineImage } from '@/foundation/share/share'
import { addressOf, type ShareContent } from '@/runtime/pages'
import { hasSummary, isActivityIn, lacksSummary, summaryOf, type ActivityWarehouse } from '../shared/activity'

function shareTitle(activity: ActivityWarehouse, registered: boolean) {
  const name = `"${activity.activityName ?? ''}"`
  if (isActivityIn(activity, 'open') && registered) return `${name}，我已报名`
  if (isActivityIn(activity, 'open', 'signUpOver')) return `${name}，火热报名中`
  const isReview = isActivityIn(activity, 'ended') && (lacksSummary(activity) || hasSummary(activity))
  return isReview ? `${name}，精彩活动回顾` : ''
}

/** An activity as a chat card, with the user as inviter. */
export async function shareContent(activity: ActivityWarehouse, registered: boolean): Promise<ShareContent> {
  const picture =
    summaryOf(activity).find(({ type }) => type === 'image')?.value ||
    activity.coverImageId ||
    activity.promotionImage
  return {
    title: shareTitle(activity, registered),
    path: addressOf('/pagesActivity/pages/activeDetail', {
      id: activity.id,
      inviterUserId: signedInUserId(),
    }),
    imageUrl: await prepareTimelineImage(imageAddress(picture)),
  }
}
