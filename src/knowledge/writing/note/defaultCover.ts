import { drawCard, measure } from '@/sharecards/kit/pen'
import { getNetworkImage } from '@/sharecards/kit/pictures'
import type { Measure } from '@/sharecards/kit/wrapping'
import { coverSize, coverTemplates } from './coverTemplates'

const margin = 38
const mostLines = 7

/** The lines of a cover: blank ones count, and a longer text ends in "...". */
export function coverLines(text: string, width: number, widthOf: Measure) {
  if (!text) return []
  const lines: string[] = []
  for (const paragraph of text.split(/\r?\n/)) {
    let line = ''
    for (const character of paragraph) {
      if (line && widthOf(line + character) > width) {
        lines.push(line)
        line = ''
      }
      line += character
    }
    lines.push(line)
  }
  if (lines.length <= mostLines) return lines
  return [...lines.slice(0, mostLines - 1), `${[...lines[mostLines - 1]!].slice(0, -1).join('')}...`]
}

/** The cover's local file; undefined when it could not be exported. */
export async function drawCover(text: string, templateIndex: number) {
  const { picture, color } = coverTemplates[templateIndex]!
  const paper = await getNetworkImage(picture)
  const style = { size: 25, color }
  return drawCard({ ...coverSize, scale: devicePixelRatio || 1 }, (pen) => {
    pen.ground('#fff')
    pen.picture(paper, 0, 0, pen.width, pen.height)
    pen.lines(coverLines(text, pen.width - 2 * margin, measure(style)), margin, 55, 35, style)
  }).catch(() => undefined)
}

/** Tells a cover that was drawn on any phone by its odd shape, which no camera has. */
export async function isDrawnCover(imageId: string) {
  const picture = await getNetworkImage(imageId)
  if (!picture) return false
  const { width, height } = coverSize
  const scale = picture.width / width
  return scale < 5 && Math.abs(picture.height - height * scale) <= 1
}
