import { jiequName } from '@/foundation/format/text'
import type { LoginRecord } from '@/foundation/records/user'
import { drawPosterFooter } from '../kit/footers'
import { drawSparkle, drawStar } from '../kit/ornaments'
import { drawCard, type Pen, type TextStyle } from '../kit/pen'
import { avatarOf, namedPicture, needPicture, type Picture } from '../kit/pictures'
import type { MessengerTitle, PointsGrade } from '../records'

/** A white band over the card's lower end. */
function drawFooterBand(pen: Pen, code: Picture) {
  const top = pen.height - 79
  pen.box(0, top, pen.width, 79, '#fff')
  drawPosterFooter(pen, code, top + 14, { left: 62, size: 50, textLeft: 117 })
}

/** A coloured ground with rings around the place of the badge. */
function drawGlow(pen: Pen, colors: string[], y: number) {
  pen.ground(pen.gradient(colors))
  for (const radius of [70, 120, 175]) pen.disc(pen.width / 2, y, radius, 'rgba(255, 255, 255, 0.07)')
}

/** Stands in for a badge that the record lacks. */
function drawMedal(pen: Pen, y: number, radius: number) {
  const x = pen.width / 2
  pen.disc(x, y, radius, '#FFB020', { outline: ['#FFE3A3', radius / 8] })
  drawStar(pen, x - radius * 0.6, y - radius * 0.6, radius * 1.2, '#fff')
}

const blue = { colors: ['#3D8BFD', '#173F9C'], ink: '#194FBF', tint: '#E8EFFF' }
const green = { colors: ['#57A544', '#235A17'], ink: '#317122', tint: '#EAF6E4' }
const orange = { colors: ['#F59A23', '#C94300'], ink: '#E77D03', tint: '#FFF2E0' }

/** With a code it is the picture that leaves the app. */
export async function titlePoster(title: MessengerTitle, user: LoginRecord, codePath?: string) {
  const [background, avatar, code] = await Promise.all([
    namedPicture(title.messengerShareImageId || title.imageId),
    needPicture(avatarOf(user.userImage)),
    namedPicture(codePath),
  ])
  const small: TextStyle = { size: 11, color: '#fff', align: 'center', maxWidth: 256 }
  const large: TextStyle = { ...small, size: 13, weight: 500 }
  return drawCard({ width: 276, height: code ? 502 : 468 }, (pen) => {
    pen.ground('#fff')
    pen.picture(background, 0, 0, 276, 468)
    if (!background) {
      drawGlow(pen, blue.colors, 160)
      drawMedal(pen, 160, 52)
    }
    pen.lines(['恭喜您', '获得书香使者新称号'], 138, 27, 20, large)
    pen.drawCircleImage(avatar, 114, 275, 25)
    pen.paragraph(user.nickName, 138, 344, large, { width: 240 })
    pen.text(`您已累计邀请${title.shareNum || 0}人一起分享读书`, 138, 365, small)
    pen.text('感谢您为共建书香中国作出的贡献！', 138, 385, small)
    if (code) drawFooterBand(pen, code)
  })
}

/** The preview is large; the picture with the code is compact. Texts are [x, y, size], boxes [x, y, width, height]. */
const rankLayouts = {
  large: {
    height: 425,
    ornaments: [47, 207, 29],
    heading: [72, 42, 15],
    frame: [27, 89, 216, 260],
    badge: [97, 62, 76, 66],
    titleSize: 23,
    label: [68, 197, 11],
    plate: 120,
    levelSize: 12,
    avatar: [44, 243],
    name: [79, 260, 13],
    invitation: [44, 307, 12],
    step: 25,
    lines: ['头衔，快来跟我一起', '分享读书吧！'],
  },
  compact: {
    height: 462,
    ornaments: [51, 205, 35],
    heading: [88, 48, 12],
    frame: [49, 102, 174, 211],
    badge: [103, 73, 66, 56],
    titleSize: 17,
    label: [72, 197, 9],
    plate: 116,
    levelSize: 11,
    avatar: [65, 227],
    name: [99, 245, 10],
    invitation: [65, 278, 8],
    step: 15,
    lines: ['头衔，快来跟我一起分享', '读书吧！'],
  },
} as const

export async function rankPoster(grade: PointsGrade, codePath?: string) {
  const [badge, avatar, code] = await Promise.all([
    namedPicture(grade.imageId),
    needPicture(avatarOf(grade.userImage)),
    namedPicture(codePath),
  ])
  const layout = rankLayouts[code ? 'compact' : 'large']
  const { ornaments, heading, frame, label, plate, name, invitation, lines } = layout
  const level = Number(grade.level) || 0
  const { colors, ink, tint } = level < 1 || level > 12 ? orange : level <= 6 ? blue : green
  const right = frame[0] + frame[2] - 12
  const [badgeX, badgeY, badgeWidth, badgeHeight] = layout.badge

  return drawCard({ width: 270, height: layout.height }, (pen) => {
    drawGlow(pen, colors, 100)
    for (const x of ornaments.slice(0, 2)) drawSparkle(pen, x, ornaments[2], 17, '#FFE3A3')
    pen.text('恭喜您获得新头衔', heading[0], heading[1], { size: heading[2], weight: 700, color: '#fff' })
    pen.box(frame[0], frame[1], frame[2], frame[3], pen.gradient([tint, '#fff'], frame[1], 220), {
      radius: 14,
    })
    if (badge) pen.picture(badge, badgeX, badgeY, badgeWidth, badgeHeight)
    else drawMedal(pen, badgeY + badgeHeight / 2, badgeHeight / 2 - 3)
    const title: TextStyle = { size: layout.titleSize, weight: 600, color: ink, align: 'center' }
    pen.paragraph(grade.title, 135, 161, title, { width: frame[2] - 24 })

    pen.text('积分等级', label[0], label[1], { size: label[2], weight: 600, color: 'rgba(17, 17, 17, 0.71)' })
    const reached = Math.min(1, Math.max(0, Number(grade.pointbi) || 0))
    pen.box(plate + 26, 184, 54, 19, '#7C8799', { radius: 9.5 })
    pen.box(plate + 26, 184, 54 * (reached + 0.1), 19, ink, { radius: 9.5 })
    pen.box(plate + 2, 182, 40, 23, '#23324A', { radius: 11.5, outline: ['#fff', 1] })
    pen.text(`Lv${level || 1}`, plate + 10, 197, { size: layout.levelSize, color: '#B5E1E3' })
    pen.text(grade.point ?? 0, plate + 45, 197, { size: 10, color: '#fff', maxWidth: 31 })

    pen.drawCircleImage(avatar, layout.avatar[0], layout.avatar[1], 14, ['#E8EFFF', 1])
    const nameStyle: TextStyle = { size: name[2], weight: 700, color: '#424242' }
    pen.paragraph(grade.userName, name[0], name[1], nameStyle, { width: right - name[0] })
    pen.lines(
      [`我已获得${jiequName(grade.title, 7)}${lines[0]}`, lines[1]],
      invitation[0],
      invitation[1],
      layout.step,
      {
        size: invitation[2],
        weight: 500,
        color: 'rgba(0, 0, 0, 0.63)',
        maxWidth: right - invitation[0],
      },
    )
    if (code) drawFooterBand(pen, code)
  })
}
