import { Media } from '@capacitor-community/media'
import { platform } from '../platform'

const album = 'Pagora'

/** Android keeps the app's pictures in an album of their own, iOS among all photos. */
export async function addToAlbum(path: string, fileName: string) {
  if (platform === 'ios') return void (await Media.savePhoto({ path, fileName }))
  // Rejects when the album is there already.
  await Media.createAlbum({ name: album }).catch(() => undefined)
  const albumIdentifier = `${(await Media.getAlbumsPath()).path}/${album}`
  await Media.savePhoto({ path, fileName, albumIdentifier })
}
