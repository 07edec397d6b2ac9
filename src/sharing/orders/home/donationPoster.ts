import type { LoginRecord } from '@/foundation/records/user'
import { drawOpenBook, drawSparkle } from '@/sharecards/kit/ornaments'
import { drawCard, measure, type Pen, type TextStyle } from '@/sharecards/kit/pen'
import { avatarOf, needPicture } from '@/sharecards/kit/pictures'
import { fillLines } from '@/sharecards/kit/wrapping'
import { donationText, type Donations } from './donations'

const heart =
  'M12 21.5C5 16.5 1.5 12.6 1.5 8.4A5.4 5.4 0 0 1 12 6.5a5.4 5.4 0 0 1 10.5 1.9c0 4.2-3.5 8.1-10.5 13.1z'
const nameStyle: TextStyle = { size: 13, weight: 700, color: '#424242', align: 'center' }
const textWidth = 194
/** The lowest baseline above the frame of the code. */
const lastLine = 272

function drawGround(pen: Pen) {
  pen.ground(pen.gradient(['#F26B3A', '#FFB067', '#FFE6C7']))
  for (const radius of [50, 90, 135]) pen.disc(139, 88, radius, 'rgba(255, 255, 255, 0.08)')
  pen.text('爱心捐赠证书', 136, 42, { size: 18, weight: 700, color: '#fff', align: 'center' })
  drawSparkle(pen, 52, 26, 16, '#FFE3A3')
  drawSparkle(pen, 204, 26, 16, '#FFE3A3')
  pen.box(20, 88, 232, 309, '#FFFBF5', { radius: 14 })
  drawOpenBook(pen, 36, 352, 30, '#FBD9B8')
  pen.shape(heart, 208, 354, '#FBD9B8', 1.1)
}

export async function donationPoster(donations: Donations, user: LoginRecord, codePath: string) {
  const [avatar, code] = await Promise.all([needPicture(avatarOf(user.userImage)), needPicture(codePath)])
  return drawCard({ width: 272, height: 407 }, (pen) => {
    drawGround(pen)
    pen.drawCircleImage(avatar, 114, 63, 25, ['#FFF2E7', 4])
    pen.paragraph(user.nickName, 136, 132, nameStyle, { width: textWidth })

    const lines = fillLines(donationText(donations), textWidth, measure(nameStyle))
    const top = (donations.donatedx ? 133 : 149) + 34
    // Many organisations make many lines, which move closer rather than run into the code.
    const step = Math.min(20, (lastLine - top) / Math.max(1, lines.length - 1))
    const size = Math.min(12, step - 1)
    pen.lines(lines, 39, top, step, { size, weight: 500, color: '#424242', maxWidth: textWidth })

    pen.disc(136, 334, 46, '#fff', { outline: ['#FBD9B8', 3] })
    pen.picture(code, 105, 303, 62, 62)
  })
}
