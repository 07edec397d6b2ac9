import { choosePictures, type LocalFile } from '@/phone/pictures'
import { askSource, type Source } from '@/phone/pictureSource'
import { withPermission } from './withPermission'

/** Asks for the source and its permission, then takes or picks pictures. Empty if cancelled or denied. */
export async function pickPictures({ count = 1, from }: { count?: number; from?: Source } = {}): Promise<
  LocalFile[]
> {
  const source = from ?? (await askSource())
  return source && (await withPermission(source)) ? choosePictures({ count, from: source }) : []
}
