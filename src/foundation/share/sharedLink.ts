import { store } from '../store'
import { getStorage } from '@/phone/storage'

/** The query fields by which a shared link names its sender. */
export function inviterFields() {
  const { shareBookNo, userId } = getStorage('userMessage') ?? {}
  return { inviterShareBookNo: shareBookNo ?? '', userId: userId ?? '' }
}

/** The picture of a shared card when the place has none. */
export const defaultSharePicture = () => `${store.imgUrl}/myImg/zuzhibackImage2.png`
