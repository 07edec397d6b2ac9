import { pickPictures } from '@/foundation/device/pickPictures'
import type { Explanation } from '@/foundation/device/permission'
import { uploadFile, type UploadMode } from '@/foundation/request/uploads'
import { removeLocalFile } from '@/phone/localFiles'
import type { Source } from '@/phone/pictureSource'
import { showLoading, showToast } from '@/runtime/overlays'

const mostPictures = 9

/** The ids of all files, or none when one of them was not stored; the user has then been told. */
export async function uploadAll(paths: string[], mode: UploadMode = 'suo') {
  const replies = await uploadFile(paths, mode)
  const ids = replies.flatMap((reply) => reply.data?.imageId || [])
  return ids.length === paths.length ? ids : []
}

interface Pick {
  from: Source
  count: number
  mode?: UploadMode
  checkKind?: boolean
  refusals?: Record<Source, Explanation>
  /** The phone's picker failed. */
  onFail?: () => unknown
}

/** Lets the user pick pictures and uploads them at once. Resolves with their ids. */
export async function pickAndUpload({ mode, ...choice }: Pick) {
  const paths = (await pickPictures({ ...choice, largest: 5_000_000 })).map(({ path }) => path)
  if (!paths.length) return []
  showLoading('上传中')
  const ids = await uploadAll(paths, mode)
  paths.forEach((path) => removeLocalFile(path))
  return ids
}

/** More pictures for a post that has `taken` already. */
export async function morePictures(from: Source, taken: number, refusals?: Pick['refusals']) {
  if (taken < mostPictures) return pickAndUpload({ from, count: mostPictures - taken, refusals })
  showToast('最多上传9张照片', { duration: 1000 })
  return []
}
