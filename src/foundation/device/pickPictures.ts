import { choosePictures, type LocalFile } from '@/phone/pictures'
import { askSource, type Source } from '@/phone/pictureSource'
import { showToast } from '@/runtime/overlays'
import type { Explanation } from './permission'
import { withPermission } from './withPermission'

interface Choice {
  count?: number
  from?: Source
  /** The "5M" limit in bytes; one larger file drops the whole pick. */
  largest?: number
  /** What the way to the system settings says, where not the usual texts. */
  refusals?: Record<Source, Explanation>
}

/** Asks for the source and its permission, then takes or picks pictures. Empty if cancelled or denied. */
export async function pickPictures({ count = 1, from, largest, refusals }: Choice = {}): Promise<
  LocalFile[]
> {
  const source = from ?? (await askSource())
  if (!source || !(await withPermission(source, refusals?.[source]))) return []
  const files = await choosePictures({ count, from: source })
  if (!largest || files.every(({ size }) => size <= largest)) return files
  showToast('上传图片不能大于5M!')
  return []
}
