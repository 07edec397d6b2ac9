import type { Amount } from '@/foundation/money'
import { measure, type Pen } from '@/sharecards/kit/pen'
import { drawNumberBadge } from '@/sharecards/templates/numberBadge'
import { drawScenery, type Motif } from '@/sharecards/templates/scenery'
import type { PosterTemplate } from '@/sharecards/templates/templatePoster'
import type { CanvasInfo } from '../canvasInfo'
import type { NewUserCoupon } from './newUserCoupon'

interface Statistic {
  field: keyof CanvasInfo
  sky: string[]
  motif: Motif
  /** The second line leads to the badge, which the unit follows. */
  lines: string[]
  unit: string
  numberColor: string
  color?: string
  /** The badge's top left corner; the lines move down with it. */
  badge?: [x: number, y: number]
}

const statistics: Statistic[] = [
  {
    field: 'shareNo',
    sky: ['#1559D6', '#5AA0FF'],
    motif: 'shelf',
    lines: ['我在Pagora', '已共享', '快来借阅', '我的共享图书吧～'],
    unit: '本好书',
    numberColor: '#1F73EA',
  },
  {
    field: 'loanNo',
    sky: ['#0E7288', '#46B8C8'],
    motif: 'reading',
    lines: ['我在Pagora', '已借阅', '快来与我一起', '健康环保阅读吧～'],
    unit: '本好书',
    numberColor: '#218CA2',
  },
  {
    field: 'myBookShareTimes',
    sky: ['#1B5E8C', '#3FA3BF'],
    motif: 'friends',
    lines: ['我在Pagora的共享图书', '已分享', '快来一起', '共享闲置图书吧～'],
    unit: '人',
    numberColor: '#218CA2',
  },
  {
    field: 'money',
    sky: ['#0B6B63', '#35AFA6'],
    motif: 'coins',
    lines: ['我在Pagora的共享图书', '已获得', '快来一起共享吧～', '让闲置图书在创价值！'],
    unit: '元收益',
    numberColor: '#218CA2',
  },
  {
    field: 'environmentProtectionPoint',
    sky: ['#E2F6EE', '#A5E0D0'],
    motif: 'tree',
    lines: ['我在Pagora共享或借阅图书', '已累计碳减排', '快来与我一起', '开启低碳阅读生活吧～'],
    unit: 'kg',
    numberColor: '#00838C',
    color: '#00838C',
    badge: [145, 108],
  },
]

/** A figure below 10 gets a leading zero; anything that isn't above 0 is "0". */
export function badgeText(value: Amount) {
  if (!(Number(value) > 0)) return '0'
  return Number(value) < 10 ? `0${value}` : String(value)
}

function drawStatistic(pen: Pen, statistic: Statistic, value: Amount) {
  const { sky, motif, lines, unit, numberColor, color = '#fff', badge: [x, y] = [100, 98] } = statistic
  drawScenery(pen, sky, motif)
  pen.lines(lines, 50, y - 10, 30, { size: 15, color })
  const unitX = drawNumberBadge(pen, badgeText(value), x, y, numberColor)
  pen.text(unit, unitX, y + 20, { size: 15, color })
}

function drawInvitation(pen: Pen) {
  drawScenery(pen, ['#3A3FB8', '#7C8CF5'], 'stack')
  pen.lines(['快来与我一起', '互相共享或借阅图书吧～', '全都是纸质书哦！'], 50, 120, 35, {
    size: 18,
    color: '#fff',
  })
}

function drawCoupon(pen: Pen, { limitSmall, name }: NewUserCoupon) {
  const style = { size: 12, weight: 500, color: 'rgba(0, 0, 0, 0.53)', maxWidth: 94 } as const
  const offer = `可获${limitSmall ?? ''}元${name ?? ''}`
  pen.text('扫码注册', 220, 416, style)
  // A long name moves left and is squeezed, instead of running off the poster.
  pen.text(offer, Math.min(192, 268 - Math.min(measure(style)(offer), style.maxWidth)), 436, style)
}

export function invitationTemplates(canvasInfo: CanvasInfo, coupon?: NewUserCoupon): PosterTemplate[] {
  const pictures = statistics.map((one) => (pen: Pen) => drawStatistic(pen, one, canvasInfo[one.field]))
  const footer = coupon && ((pen: Pen) => drawCoupon(pen, coupon))
  return [...pictures, drawInvitation].map((picture) => ({ picture, footer }))
}
