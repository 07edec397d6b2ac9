import type { UserReadTimeStat } from '@/knowledge/shared/userPunchClock'
import { drawStar } from '@/sharecards/kit/ornaments'
import type { Pen } from '@/sharecards/kit/pen'
import { drawNumberBadge } from '@/sharecards/templates/numberBadge'
import { drawScenery } from '@/sharecards/templates/scenery'
import type { PosterTemplate } from '@/sharecards/templates/templatePoster'
import { daysInMonth } from '../records/clockIn'

/** A month of this year (1 to 12) and its days with a clock-in. */
export interface MonthCount {
  month: number
  days: number
}

const heading = '在Pagora参与读书打卡'
const invitation = '快来一起打卡！'
const white = { size: 15, color: '#fff' }

function drawDays(pen: Pen, label: string, days: string, color: string, motto: string) {
  pen.lines([heading, label, invitation], 50, 88, 30, white)
  pen.text('天', drawNumberBadge(pen, days, 115, 98, color), 118, white)
  pen.text(motto, 50, 168, white)
}

function drawStreak(pen: Pen, { continuousClockDay, totalClockDay }: UserReadTimeStat) {
  drawScenery(pen, ['#A8481C', '#F0A04B'], 'reading')
  drawDays(pen, '连续打卡', continuousClockDay, '#4F3016', '让优秀成为一种习惯～')
  pen.box(20, 337, 248, 47, 'rgba(79, 48, 22, 0.3)')
  const numberX = 52 + pen.text('累计打卡', 50, 368, white)
  pen.text('天', numberX + 2 + pen.text(totalClockDay, numberX, 369, { ...white, size: 20 }), 368, white)
}

function drawTotal(pen: Pen, { totalClockDay }: UserReadTimeStat) {
  drawScenery(pen, ['#1D51C1', '#5AA0FF'], 'stack')
  drawDays(pen, '累计打卡', totalClockDay, '#1D51C1', '滴水石穿 —— 非一日之功～')
}

function drawFullAttendance(pen: Pen) {
  pen.disc(238, 200, 22, '#FFB020', { outline: ['#FFE3A3', 3] })
  drawStar(pen, 232, 184, 12, '#fff')
  pen.text('全勤', 238, 210, { size: 12, weight: 700, color: '#fff', align: 'center' })
}

function drawMonth(pen: Pen, { month, days }: MonthCount) {
  drawScenery(pen, ['#E2F6F3', '#93D8D0'], 'tree')
  const dark = { size: 15, color: '#003649' }
  const plate = (count: number, x: number) => {
    pen.box(x, 98, 40, 26, '#fff', { radius: 8 })
    pen.text(count, x + 20, 119.5, { size: 22, align: 'center' })
  }
  pen.text(heading, 50, 88, dark)
  plate(month, 50)
  pen.text('月累计打卡', 94, 118, dark)
  plate(days, 175)
  pen.text('天', 221, 118, dark)
  pen.text(invitation, 50, 148, { size: 15, color: '#004029' })
  pen.text('长风破浪会有时，直挂云帆济沧海～', 50, 168, { size: 13, color: '#004029' })
  if (days === daysInMonth(new Date().getFullYear(), month)) drawFullAttendance(pen)
}

export function statisticsTemplates(stat: UserReadTimeStat, month: MonthCount): PosterTemplate[] {
  const pictures = [
    (pen: Pen) => drawStreak(pen, stat),
    (pen: Pen) => drawTotal(pen, stat),
    (pen: Pen) => drawMonth(pen, month),
  ]
  return pictures.map((picture) => ({ picture, brand: { color: '#000', y: 418 } }))
}
