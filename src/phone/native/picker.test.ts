import { beforeEach, expect, test, vi } from 'vitest'
import { chooseFiles, choosePictures, chooseVideo } from './picker'

const { chooseFromGallery, recordVideo, pickFiles } = vi.hoisted(() => ({
  chooseFromGallery: vi.fn(),
  recordVideo: vi.fn(),
  pickFiles: vi.fn(),
}))
vi.mock('@capacitor/camera', () => ({ Camera: { chooseFromGallery, recordVideo }, MediaTypeSelection: {} }))
vi.mock('@capawesome/capacitor-file-picker', () => ({ FilePicker: { pickFiles } }))
vi.mock('../pictureSource', () => ({}))

beforeEach(() => vi.stubGlobal('fetch', async () => new Response('film')))

test.each([
  ["Couldn't choose media from the gallery because the process was canceled.", 0],
  ["Couldn't process image.", 1],
])('"%s" gives no picture and is reported %i times', async (message, times) => {
  chooseFromGallery.mockRejectedValue(new Error(message))
  const onFail = vi.fn()
  expect(await choosePictures({ from: 'album', onFail })).toEqual([])
  expect(onFail).toHaveBeenCalledTimes(times)
})

test("an iPhone's video gets the ending that uploads accept, and is not kept in the app's folder", async () => {
  const video = { webPath: 'capacitor://localhost/_capacitor_file_/tmp/IMG_0012.MOV' }
  chooseFromGallery.mockResolvedValue({ results: [video] })
  recordVideo.mockResolvedValue(video)
  expect((await chooseVideo({ from: 'album' }))?.path).toMatch(/#IMG_0012\.mp4$/)
  expect((await chooseVideo({ from: 'camera' }))?.path).toMatch(/#IMG_0012\.mp4$/)
  expect(recordVideo).toHaveBeenCalledWith({ isPersistent: false })
})

test.each([
  [1, 1],
  [2, 0],
])('of three files %i are taken, though the plugin knows only one or any number', async (count, limit) => {
  const files = ['a.pdf', 'b.pdf', 'c.pdf'].map((name) => ({ name, webPath: name }))
  pickFiles.mockResolvedValue({ files })
  expect(await chooseFiles({ extensions: ['pdf'], count })).toHaveLength(count)
  expect(pickFiles).toHaveBeenLastCalledWith({ limit, types: ['application/pdf'] })
})
