import { imageAddresses } from '@/foundation/format/images'
import { previewPictures } from '@/phone/pictures'
import { showToast } from '@/runtime/overlays'

/** Shows the photos that the pavilion took of a rejected book. */
export const previewPhotos = (photos: string[]) =>
  photos.length ? previewPictures(imageAddresses(photos)) : showToast('暂无照片')
