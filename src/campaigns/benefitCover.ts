import { TIMELINE_SHARE_FALLBACK } from '@/foundation/share/share'
import { colors } from '@/theme/tokens'

const size = 1000

/** The square picture that is posted to the timeline: the app's sign above its motto. */
export async function drawBenefitCover() {
  const answer = await fetch(TIMELINE_SHARE_FALLBACK)
  const sign = await createImageBitmap(await answer.blob())
  const canvas = document.createElement('canvas')
  canvas.width = canvas.height = size
  const pen = canvas.getContext('2d')!
  pen.fillStyle = colors.white
  pen.fillRect(0, 0, size, size)
  pen.drawImage(sign, size * 0.233, size * 0.075, size * 0.534, size * 0.534)
  sign.close()
  pen.fillStyle = colors.brand.pressed
  pen.textAlign = 'center'
  pen.font = `${size * 0.12}px ${getComputedStyle(document.body).fontFamily}`
  pen.fillText('全民共享阅读', size / 2, size * 0.833)
  return canvas.toDataURL('image/jpeg', 0.95)
}
