import { pickPictures } from '@/foundation/device/pickPictures'
import { uploadFile, type UploadMode } from '@/foundation/request/uploads'
import { removeLocalFile } from '@/phone/localFiles'
import { showLoading } from '@/runtime/overlays'

/** Lets the user pick one picture and uploads it. Its image id; undefined when cancelled, or after a toast. */
export async function uploadPicture(mode: UploadMode, choice?: Parameters<typeof pickPictures>[0]) {
  const [file] = await pickPictures({ largest: 5_000_000, ...choice })
  if (!file) return
  showLoading('上传中')
  const [reply] = await uploadFile([file.path], mode)
  removeLocalFile(file.path)
  return reply?.data?.imageId
}
