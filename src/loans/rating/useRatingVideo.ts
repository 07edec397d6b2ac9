import { onScopeDispose, reactive } from 'vue'
import { withPermission } from '@/foundation/device/withPermission'
import { getData } from '@/foundation/request'
import { uploadFile } from '@/foundation/request/uploads'
import { removeLocalFile } from '@/phone/localFiles'
import { chooseVideo } from '@/phone/pictures'

const none = { path: '', id: '', coverId: '', uploading: false }

/** The one video of a rating: shown at once from the phone, uploaded meanwhile. */
export function useRatingVideo() {
  const video = reactive({ ...none })

  function remove() {
    removeLocalFile(video.path)
    Object.assign(video, none)
  }

  async function choose() {
    const file = (await withPermission('album')) && (await chooseVideo({ from: 'album' }))
    if (!file) return
    remove()
    const { path } = file
    Object.assign(video, { path, uploading: true })
    const [reply] = await uploadFile([path], 'suo')
    // It may have been deleted or replaced meanwhile.
    if (video.path !== path) return
    const imageId = (video.id = reply?.data?.imageId ?? '')
    const cover = imageId
      ? await getData<{ imageId?: string }>('/sso/image/generateImageByVideoImageId', { imageId })
      : undefined
    if (video.path === path) Object.assign(video, { coverId: cover?.data?.imageId ?? '', uploading: false })
  }

  onScopeDispose(remove)
  return { video, choose, remove }
}
