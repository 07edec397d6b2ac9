import { drawCard } from '@/sharecards/kit/pen'
import { colors } from '@/theme/tokens'
import type { Figures } from './studyStatistics'

/** The picture of a chat card: the study's name over the two figures of a period. */
export const drawStatsPicture = (name: string, periodName: string, { orderCount, amount }: Figures) =>
  drawCard({ width: 500, height: 400, scale: 1 }, (pen) => {
    const label = { size: 19, color: '#6f7885', align: 'center' } as const
    const figure = { weight: 700, color: colors.brand.DEFAULT, align: 'center' } as const
    pen.ground(colors.page)
    pen.box(18, 18, 464, 364, colors.white)
    pen.box(18, 18, 464, 8, colors.brand.DEFAULT)
    pen.text(name, 250, 102, { ...figure, size: 30, color: colors.ink, maxWidth: 424 })
    pen.rule(54, 142, 446, 142, '#e7ebf1', 1)
    pen.rule(250, 180, 250, 326, '#e7ebf1', 1)
    pen.text(`${periodName}成交订单`, 135, 217, label)
    pen.text(`${periodName}成交金额`, 365, 217, label)
    pen.text(`${orderCount}单`, 135, 292, { ...figure, size: 54, maxWidth: 180 })
    pen.text(`¥${amount}`, 365, 292, { ...figure, size: 45, maxWidth: 190 })
  })
