import { openPanel } from '@/runtime/overlays'
import { isNative } from './platform'

export interface LocalFile {
  /** Can be fetched and shown, and ends in the file's name. */
  path: string
  name: string
  size: number
  width?: number
  height?: number
}

export interface PictureInfo {
  path: string
  width: number
  height: number
  /** "png", "jpeg", "gif" ... */
  type: string
}

const picker = () => (isNative ? import('./native/picker') : import('./desk/picker'))

/** Empty when the user chose nothing. Without `from` the user is asked for the source. */
export const choosePictures = async (
  options: { count?: number; from?: 'camera' | 'album' } = {},
): Promise<LocalFile[]> => (await picker()).choosePictures({ count: 1, ...options })

export const chooseVideo = async (
  options: { from?: 'camera' | 'album' } = {},
): Promise<LocalFile | undefined> => (await picker()).chooseVideo(options)

/** Files with one of the given endings ("pdf", "docx"), or any. */
export const chooseFiles = async (
  options: { extensions?: string[]; count?: number } = {},
): Promise<LocalFile[]> => (await picker()).chooseFiles({ extensions: [], count: 1, ...options })

/** Size and kind of a picture; a remote one is downloaded and returned with its local path. */
export const pictureInfo = async (address: string): Promise<PictureInfo | undefined> =>
  (await import('./pictureFiles')).pictureInfo(address)

/** Shows pictures over the whole app, to be swiped, enlarged and saved. */
export async function previewPictures(addresses: string[], index: number | string = 0) {
  const { default: panel } = await import('./previewPanel.vue')
  const start = typeof index === 'number' ? index : addresses.indexOf(index)
  if (addresses.length) await openPanel(panel, { addresses, start: Math.max(0, start) })
}

/** Puts a picture (a path, an address or a data address) into the album. */
export const savePicture = async (address: string): Promise<boolean> =>
  (await import('./pictureFiles')).savePicture(address)

/** Makes a local file of a data address; undefined when it can't be read. */
export const saveDataPicture = async (dataAddress: string, name: string): Promise<string | undefined> =>
  (await import('./pictureFiles')).saveDataPicture(dataAddress, name)
