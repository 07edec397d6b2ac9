import type { Ref } from 'vue'
import { imageAddress } from '@/foundation/format/images'
import { encodeFields } from '@/foundation/request'
import { TIMELINE_SHARE_FALLBACK, timelineShareImageMixin } from '@/foundation/share/share'
import { getStorage } from '@/phone/storage'
import { onShareAppMessage, onShareTimeline } from '@/runtime/pages'
import type { PersonalBookstore } from '../../shared/personalBookstore'
import { storedUser } from '../owner'

/** A chat card leads to the owner's profile, a timeline post to the study's public view. */
export function useStudyShares(
  bookstore: Ref<PersonalBookstore | null>,
  roomName: Ref<string>,
  sharedId: string,
) {
  const title = () => `${roomName.value}，来看看吧`
  const bookstoreId = () => sharedId || bookstore.value?.id || ''
  const background = () =>
    imageAddress(bookstore.value?.backgroundImageId) ||
    getStorage('personalStudyBackground') ||
    TIMELINE_SHARE_FALLBACK
  const { timelineShareImagePath } = timelineShareImageMixin(() => (bookstore.value?.id ? background() : ''))

  onShareAppMessage(() => {
    const { userId, shareBookNo } = storedUser()
    const query = encodeFields({
      from: 'share',
      bookstoreId: bookstoreId(),
      userId: bookstore.value?.ownerUserId || userId || '',
      inviterShareBookNo: shareBookNo ?? '',
    })
    return { title: title(), imageUrl: background(), path: `/pageshome/pages/other/persionCenter?${query}` }
  })

  onShareTimeline(() => ({
    title: title(),
    imageUrl: timelineShareImagePath.value,
    query: encodeFields({ from: 'timeline', sharedBookstoreId: bookstoreId() }),
  }))
}
