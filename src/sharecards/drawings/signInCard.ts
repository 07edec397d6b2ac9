/*
 * Paints an activity's sign-in card and exports it as a local file, which the caller has to
 * remove. The code's picture is loaded before the canvas is made, so without it the card throws
 * early.
 */
import { getExpireDate } from '../kit/activityCode'
import { drawArrow } from '../kit/ornaments'
import { drawCard, measure } from '../kit/pen'
import { needPicture } from '../kit/pictures'

const width = 375
const height = 250
const titleWidth = 335

export async function signInCard(title: string, codeAddress?: string) {
  const code = await needPicture(codeAddress)
  // A long name is set smaller, and a very long one in two lines.
  const fitting = Math.floor((18 * titleWidth) / measure({ size: 18 })(title))
  // A title 402 wide at size 18 gives 15 and fits one line; one 603 wide gives 10, is held at 13
  // and wraps from baseline 24.
  const size = Math.max(13, Math.min(18, fitting))
  return drawCard({ width, height }, (pen) => {
    pen.box(0, 0, width, height, '#fff', { outline: ['#ccc', 1] })
    pen.paragraph(
      title,
      width / 2,
      fitting < size ? 24 : 35,
      { size, align: 'center' },
      { width: titleWidth, most: 2, step: 17 },
    )
    pen.rule(20, 50, 355, 50, '#ccc')
    pen.text('扫码签到', 95, 145, { size: 14 })
    drawArrow(pen, 150, 125)
    pen.picture(code, 180, 90, 100, 100)
    pen.text(`此二维码将于 ${getExpireDate()} 后失效`, width / 2, 230, {
      size: 12,
      color: '#999',
      align: 'center',
    })
  })
}
