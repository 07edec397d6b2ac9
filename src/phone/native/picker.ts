import { Camera, MediaTypeSelection, type MediaResult } from '@capacitor/camera'
import { FilePicker } from '@capawesome/capacitor-file-picker'
import { fileName } from '../localFiles'
import { localFile, localPicture } from '../pictureFiles'
import type { LocalFile, PictureChoice } from '../pictures'
import { askSource, type Source } from '../pictureSource'

/** A failure or a cancelled dialog gives nothing; the plugins tell the two apart only in the message. */
async function chosen<T>(work: () => Promise<T[]>, onFail?: () => unknown): Promise<T[]> {
  try {
    return await work()
  } catch (error) {
    if (!/cancel/i.test(String(error))) onFail?.()
    return []
  }
}

async function read({ webPath = '' }: MediaResult) {
  return { file: await (await fetch(webPath)).blob(), name: fileName(webPath) }
}

const compression = { quality: 80, targetWidth: 2048, targetHeight: 2048 }

export async function choosePictures({
  count = 1,
  from,
  compressed,
  onFail,
}: PictureChoice): Promise<LocalFile[]> {
  const size = compressed ? compression : {}
  const source = from ?? (await askSource())
  return chosen(async () => {
    const photos =
      source === 'camera'
        ? [await Camera.takePhoto({ quality: 90, ...size })]
        : source
          ? await gallery(count, size)
          : []
    return Promise.all(
      photos.map(async (photo) => {
        const { file, name } = await read(photo)
        return localPicture(file, name)
      }),
    )
  }, onFail)
}

async function gallery(limit: number, size: Partial<typeof compression>) {
  const { results } = await Camera.chooseFromGallery({
    mediaType: MediaTypeSelection.Photo,
    allowMultipleSelection: limit > 1,
    limit,
    ...size,
  })
  return results.slice(0, limit)
}

export async function chooseVideo({ from }: { from?: Source }): Promise<LocalFile | undefined> {
  const source = from ?? (await askSource())
  const [video] = await chosen(async () => {
    if (source === 'camera') return [await Camera.recordVideo({ isPersistent: false })]
    return source ? (await Camera.chooseFromGallery({ mediaType: MediaTypeSelection.Video })).results : []
  })
  if (!video) return undefined
  const { file, name } = await read(video)
  // An iPhone's MOV holds the same film as an MP4, and only that ending is accepted.
  return localFile(file, name.replace(/\.mov$/i, '.mp4'))
}

const kinds: Record<string, string> = {
  doc: 'application/msword',
  docx: 'application/vnd.openxmlformats-officedocument.wordprocessingml.document',
  xls: 'application/vnd.ms-excel',
  xlsx: 'application/vnd.openxmlformats-officedocument.spreadsheetml.sheet',
  ppt: 'application/vnd.ms-powerpoint',
  pptx: 'application/vnd.openxmlformats-officedocument.presentationml.presentation',
  pdf: 'application/pdf',
  txt: 'text/plain',
  csv: 'text/csv',
  png: 'image/png',
  jpg: 'image/jpeg',
  jpeg: 'image/jpeg',
  mp3: 'audio/mpeg',
  m4a: 'audio/mp4',
  aac: 'audio/aac',
  mp4: 'video/mp4',
}

export function chooseFiles({
  extensions,
  count,
}: {
  extensions: string[]
  count: number
}): Promise<LocalFile[]> {
  return chosen(async () => {
    const types = extensions.map((extension) => kinds[extension.toLowerCase()])
    const { files } = await FilePicker.pickFiles({
      // The plugin knows only one file or any number.
      limit: count > 1 ? 0 : 1,
      types: types.length && types.every(Boolean) ? types : undefined,
    })
    return Promise.all(
      files
        .slice(0, count)
        .map(async ({ webPath = '', name }) => localFile(await (await fetch(webPath)).blob(), name)),
    )
  })
}
