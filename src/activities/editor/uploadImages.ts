import { uploadFile } from '@/foundation/request/uploads'
import { removeLocalFile } from '@/phone/localFiles'
import { showLoading } from '@/runtime/overlays'

/** Uploads behind an overlay, so that nothing is saved without them. The ids of those that were stored, in order. */
export async function uploadImages(paths: string[]) {
  if (!paths.length) return []
  showLoading('上传中')
  const replies = await uploadFile(paths, 'suo')
  paths.forEach(removeLocalFile)
  return replies.flatMap((reply) => reply.data?.imageId || [])
}
