import { choosePictures, type LocalFile, type PictureChoice } from '@/phone/pictures'
import { askSource, type Source } from '@/phone/pictureSource'
import { showToast } from '@/runtime/overlays'
import type { Explanation } from './permission'
import { withPermission } from './withPermission'

interface Choice extends PictureChoice {
  /** The "5M" limit in bytes; one larger file drops the whole pick. */
  largest?: number
  /** One file whose name doesn't end like a picture's drops the whole pick. */
  checkKind?: boolean
  /** What the way to the system settings says, where not the usual texts. */
  refusals?: Record<Source, Explanation>
}

/** The short form of `refusals`. */
export const plainRefusals = {
  camera: { title: '相机无权限', content: '无法打开相机，请前往设置打开' },
  album: { title: '相册无权限', content: '无法获取相册存储权限，请前往设置打开' },
}

/** Asks for the source and its permission, then takes or picks pictures. Empty if cancelled or denied. */
export async function pickPictures({ from, largest, checkKind, refusals, ...choice }: Choice = {}): Promise<
  LocalFile[]
> {
  const source = from ?? (await askSource())
  if (!source || !(await withPermission(source, refusals?.[source]))) return []
  const files = await choosePictures({ ...choice, count: choice.count ?? 1, from: source })
  if (checkKind && !files.every(({ name }) => /\.(jpe?g|png|gif|bmp)$/i.test(name))) {
    showToast('只能选择图片文件')
    return []
  }
  if (!largest || files.every(({ size }) => size <= largest)) return files
  showToast('上传图片不能大于5M!')
  return []
}
