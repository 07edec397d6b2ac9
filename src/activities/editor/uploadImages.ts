import { uploadFile } from '@/foundation/request/uploads'
import { removeLocalFile } from '@/phone/localFiles'
import { showLoading, showToast } from '@/runtime/overlays'

/** Uploads behind an overlay, so that nothing is saved without them. The ids of those that were stored, in order. */
export async function uploadImages(paths: string[]) {
  if (!paths.length) return []
  showLoading('上传中')
  const replies = await uploadFile(paths, 'suo')
  paths.forEach(removeLocalFile)
  const refused = replies.find((reply) => !reply.data?.imageId)
  if (refused) showToast(refused.resultDes || '上传图片/文件失败，请联系管理员!')
  return replies.flatMap((reply) => reply.data?.imageId || [])
}
