import { backPage, topPage, usePage, type Page } from '@/runtime/pages'

interface Crop {
  tempFilePath: string
}

const receivers = new WeakMap<Page, (crop: Crop) => unknown>()

/** The calling page takes the picture of a crop page that it opened. */
export const onCropped = (setTempFilePath: (crop: Crop) => unknown) =>
  void receivers.set(usePage(), setTempFilePath)

export async function handleCrop(crop: Crop) {
  if (await backPage()) receivers.get(topPage()!)?.(crop)
}
