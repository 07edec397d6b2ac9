import { choosePictures, type LocalFile } from '@/phone/pictures'
import { askSource, type Source } from '@/phone/pictureSource'
import { withPermission } from './withPermission'

/** Lets the user take or choose pictures, after the source and the permission for it. Empty when nothing came of it. */
export async function pickPictures({ count = 1, from }: { count?: number; from?: Source } = {}): Promise<
  LocalFile[]
> {
  const source = from ?? (await askSource())
  return source && (await withPermission(source)) ? choosePictures({ count, from: source }) : []
}
