import { drawOpenBook, drawSparkle } from '../kit/ornaments'
import type { Pen } from '../kit/pen'

// The pictures of the poster templates. Their upper half stays plain, for the texts.

const paper = '#FDF3DF'
const cloths = ['#FFB020', '#FDF3DF', '#F2785C', '#8FD3C7', '#CFE0FF']
const cloth = (index: number) => cloths[index % cloths.length]!

function shelf(pen: Pen) {
  for (let book = 0, x = 58; book < 10; book++) {
    const [wide, high] = [13 + ((book * 7) % 6), 66 + ((book * 13) % 34)]
    pen.box(x, 346 - high, wide, high, cloth(book), { radius: 2 })
    for (const y of [356 - high, 334]) pen.box(x + 3, y, wide - 6, 2, 'rgba(23, 29, 37, 0.2)')
    x += wide + 2
  }
  pen.box(46, 346, 196, 6, '#B98658', { radius: 3 })
}

function reading(pen: Pen) {
  pen.disc(144, 296, 54, '#FFB020')
  drawOpenBook(pen, 72, 246, 144, '#F2785C')
  drawOpenBook(pen, 78, 244, 132, paper)
  for (const y of [288, 302, 316, 330]) {
    pen.rule(90, y - 4, 130, y, '#D9C8A4', 1.5)
    pen.rule(158, y, 198, y - 4, '#D9C8A4', 1.5)
  }
}

function friends(pen: Pen) {
  const people = [
    [82, 284, 2],
    [206, 284, 3],
    [144, 266, 0],
  ] as const
  for (const [x, y, tone] of people) {
    pen.box(x - 32, y + 22, 64, 130, cloth(tone), { radius: 28 })
    pen.disc(x, y - 4, 20, '#23324A')
    pen.disc(x, y + 1, 17, '#FFDDBE')
    drawOpenBook(pen, x - 23, y + 34, 46, paper)
  }
}

/** Books that lie on one another, from the ground up. */
function stack(pen: Pen, x: number, count: number) {
  for (let book = 0; book < count; book++) {
    const [left, top] = [x + ((book * 11) % 16), 340 - book * 19]
    pen.box(left, top, 104, 18, cloth(book * 2), { radius: 4 })
    pen.box(left + 14, top + 5, 90, 8, 'rgba(255, 255, 255, 0.75)')
  }
}

function coins(pen: Pen) {
  stack(pen, 50, 4)
  const places = [
    [206, 332, 25],
    [196, 272, 17],
    [230, 244, 12],
  ] as const
  for (const [x, y, radius] of places) {
    pen.disc(x, y, radius, '#FFB020', { outline: ['#FFE3A3', radius / 6] })
    pen.text('¥', x, y + radius * 0.42, { size: radius * 1.15, weight: 700, color: '#fff', align: 'center' })
  }
}

function tree(pen: Pen) {
  pen.box(141, 280, 6, 60, '#B98658')
  pen.disc(120, 278, 24, '#2FB59E')
  pen.disc(168, 276, 25, '#2FB59E')
  pen.disc(144, 254, 31, '#0A9E8A')
  drawOpenBook(pen, 99, 302, 90, '#00838C')
  drawOpenBook(pen, 103, 301, 82, '#fff')
}

const motifs = { shelf, reading, friends, coins, tree, stack: (pen: Pen) => stack(pen, 84, 6) }

export type Motif = keyof typeof motifs

/** A sky in two colours, hills, and a motif on them. */
export function drawScenery(pen: Pen, sky: readonly string[], motif: Motif) {
  pen.box(20, 38, 248, 346, pen.gradient(sky, 38, 384))
  for (const radius of [80, 125]) pen.disc(144, 345, radius, 'rgba(255, 255, 255, 0.09)')
  pen.shape('M20 352q70-26 130-8t118-12v52H20z', 0, 0, 'rgba(0, 40, 70, 0.16)')
  drawSparkle(pen, 40, 232, 12, '#FFE3A3')
  drawSparkle(pen, 240, 204, 9, '#FFE3A3')
  drawSparkle(pen, 236, 52, 14, 'rgba(255, 255, 255, 0.5)')
  motifs[motif](pen)
}
