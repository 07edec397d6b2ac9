// The keepers' tutorial videos. A few drawings in a row stand in for each.
import { bytes, get, httpStatus, refuse } from '../framework/routes'
import { film } from '../pictures/film'
import { photoOf } from '../pictures/photo'
import { scene } from '../pictures/scenes'

/** A tutorial's file name begins with its number. */
const sceneOf = (fileName: string, step = 0) => `scene-${parseInt(fileName) + step}`
const isTutorial = (fileName: string) => /^\d{1,2}\w+\.mov$/.test(fileName)

get('/sso/image/video', async ({ fields: { fileName } }) => {
  if (!isTutorial(fileName)) return httpStatus(404, { status: 404, message: `no file ${fileName}` })
  const pictures = await Promise.all([0, 1, 2].map((step) => photoOf(scene(sceneOf(fileName, step)))))
  return bytes(await film(pictures), 'video/webm', { keep: true })
})

get('/sso/image/generateImageByVideo', ({ fields: { fileName } }) =>
  isTutorial(fileName) ? { imageId: sceneOf(fileName) } : refuse('视频不存在'),
)
