import { imageAddress, imageIds, type ImageValue } from '@/foundation/format/images'
import { uploadPicture } from '@/foundation/request/uploads'
import type { Source } from '@/phone/pictureSource'
import { showToast } from '@/runtime/overlays'
import { studyPlatform } from './studyPlatform'

/** A photo in a form. One that the server has already carries its `id`; the others are uploaded on submit. */
export interface StudyPhoto {
  url: string
  id?: string
}

/** The photos in a record's picture field. */
export const storedPhotos = (value: ImageValue): StudyPhoto[] =>
  imageIds(value).map((id) => ({ id, url: imageAddress(id) }))

/** Empty when the user went back or refused the permission. */
export async function choosePhotos(count: number, from?: Source): Promise<StudyPhoto[]> {
  const { value: files = [] } = await studyPlatform.chooseImage({ count, from })
  return files.map(({ path }) => ({ url: path }))
}

/**
 * The ids of the photos in their order, uploading one after another those that have none. The first failure is toasted
 * ("第n张图片上传失败" unless a text is given) and gives undefined.
 */
export async function uploadPhotos(photos: readonly (StudyPhoto | string)[], failure?: string) {
  const ids: string[] = []
  for (const photo of [...photos]) {
    const { id: stored, url }: StudyPhoto = typeof photo === 'string' ? { url: photo } : photo
    const id = stored || (await uploadPicture(url))
    if (!id) return void showToast(failure ?? `第${ids.length + 1}张图片上传失败`)
    // Another try after a refusal must not upload it again.
    if (typeof photo !== 'string') photo.id = id
    ids.push(id)
  }
  return ids
}
