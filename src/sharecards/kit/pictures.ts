import { avatarDefault } from '@/foundation/format/avatarDefault'
import { imageAddress, type ImageValue } from '@/foundation/format/images'
import { removeLocalFile } from '@/phone/localFiles'
import { fetchWithin } from '@/phone/network'

/** A picture that is ready to be drawn, with its size in pixels. */
export interface Picture {
  source: CanvasImageSource
  width: number
  height: number
}

/** Loads a picture by id, address or local path; undefined when there is none or it can't be had in time. */
export async function getNetworkImage(image: ImageValue, patience = 20_000): Promise<Picture | undefined> {
  const address = imageAddress(image)
  if (!address) return
  let copy: string | undefined
  try {
    // A canvas that has drawn a picture of another origin can't be exported, so a local copy is drawn.
    if (/^https?:/.test(address)) {
      const response = await fetchWithin(patience, address)
      if (response.status !== 200) return
      copy = URL.createObjectURL(await response.blob())
    }
    const source = new Image()
    await new Promise((onload, onerror) => Object.assign(source, { onload, onerror, src: copy ?? address }))
    const { naturalWidth: width, naturalHeight: height } = source
    return width && height ? { source, width, height } : undefined
  } catch {
    return undefined
  } finally {
    removeLocalFile(copy)
  }
}

/** Loads a picture without which the card is no use; throws when it can't be had. */
export async function needPicture(image: ImageValue): Promise<Picture> {
  const picture = await getNetworkImage(image)
  if (!picture) throw new Error('A picture of the card could not be loaded')
  return picture
}

/** For a picture that a record may lack: undefined without one, and throws when the one it names can't be had. */
export const namedPicture = async (image: ImageValue) =>
  imageAddress(image) ? needPicture(image) : undefined

export const avatarOf = (userImage: ImageValue) => imageAddress(userImage) || avatarDefault()

/** How high a picture is when it is drawn `width` wide. */
export const heightAt = (picture: Picture, width: number) => (picture.height * width) / picture.width
