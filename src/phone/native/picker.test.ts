import { expect, test, vi } from 'vitest'
import { choosePictures } from './picker'

const { chooseFromGallery } = vi.hoisted(() => ({ chooseFromGallery: vi.fn() }))
vi.mock('@capacitor/camera', () => ({ Camera: { chooseFromGallery }, MediaTypeSelection: {} }))
vi.mock('@capawesome/capacitor-file-picker', () => ({}))
vi.mock('../pictureSource', () => ({}))

test.each([
  ["Couldn't choose media from the gallery because the process was canceled.", 0],
  ["Couldn't process image.", 1],
])('"%s" gives no picture and is reported %i times', async (message, times) => {
  chooseFromGallery.mockRejectedValue(new Error(message))
  const onFail = vi.fn()
  expect(await choosePictures({ from: 'album', onFail })).toEqual([])
  expect(onFail).toHaveBeenCalledTimes(times)
})
