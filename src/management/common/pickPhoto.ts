import { pickPictures } from '@/foundation/device/pickPictures'
import { uploadFile, type UploadMode } from '@/foundation/request/uploads'
import { removeLocalFile } from '@/phone/localFiles'
import { pictureInfo } from '@/phone/pictures'
import { showToast } from '@/runtime/overlays'

const largest = 5_000_000

/** One photo of at most 5 MB from the album or the camera; undefined when none was chosen or it was refused. */
export async function pickPhoto({ landscape = false } = {}) {
  const [photo] = await pickPictures()
  if (!photo) return
  const size = landscape ? await pictureInfo(photo.path) : undefined
  if (size && size.height > size.width) showToast('请上传横拍图片')
  else if (photo.size > largest) showToast('上传图片不能大于5M!')
  else return photo
  removeLocalFile(photo.path)
}

/** Uploads a picked photo and frees its file. The image id; undefined after a failure, which has been toasted. */
export async function uploadPhoto({ path }: { path: string }, mode?: UploadMode, { keepFile = false } = {}) {
  const [reply] = await uploadFile([path], mode)
  if (!keepFile) removeLocalFile(path)
  return reply?.data?.imageId || undefined
}

export const sayUploaded = () => showToast('上传成功', { icon: 'success', duration: 1000 })
