import { showModal } from '@/runtime/overlays'
import { localFile, localFilm, localPictures } from '../pictureFiles'
import type { LocalFile } from '../pictures'
import type { Source } from '../pictureSource'

function pick(accept: string, count: number, from?: Source): Promise<File[]> {
  const input = document.createElement('input')
  input.type = 'file'
  input.accept = accept
  input.multiple = count > 1
  if (from === 'camera') input.capture = 'environment'
  return new Promise((resolve) => {
    input.onchange = () => resolve([...(input.files ?? [])].slice(0, count))
    input.oncancel = () => resolve([])
    try {
      input.showPicker()
    } catch {
      // The tap lies too far back for the browser: it wants another one.
      void showModal({ title: '选择文件', confirmText: '选择' }).then((again) =>
        again ? input.click() : resolve([]),
      )
    }
  })
}

export async function choosePictures({
  count,
  from,
}: {
  count: number
  from?: Source
}): Promise<LocalFile[]> {
  const photos = await pick('image/*', count, from)
  return localPictures(photos.map((file) => ({ file, name: file.name })))
}

export async function chooseVideo({ from }: { from?: Source }): Promise<LocalFile | undefined> {
  const [video] = await pick('video/*', 1, from)
  return video && localFilm(video, video.name)
}

export async function chooseFiles({
  extensions,
  count,
}: {
  extensions: string[]
  count: number
}): Promise<LocalFile[]> {
  const files = await pick(extensions.map((extension) => `.${extension}`).join(), count)
  return files.map((file) => localFile(file, file.name))
}
