import { parseRecord } from '@/foundation/format/json'
import { drawCard } from '@/sharecards/kit/pen'
import { getNetworkImage } from '@/sharecards/kit/pictures'
import type { PosterStyle } from '../../shared/bookNote'
import { coverOf } from '../common/titles'

export const plainStyle = (): PosterStyle => ({
  background: 'white',
  color: 'black',
  chooseIndex: 0,
  toumin: 100,
})

export const tones = [
  { label: '浅色', prefix: 'rgba(255,255,255,', color: 'black' },
  { label: '深色', prefix: 'rgba(0,0,0,', color: 'white' },
]

export function boxStyle(chooseIndex: number, toumin: number) {
  const { prefix, color } = tones[chooseIndex] ?? tones[0]!
  return { background: `${prefix}${toumin / 100})`, color, chooseIndex, toumin }
}

export const backgroundOf = ({ mr, moren, genhuan }: PosterStyle) => (mr ? coverOf(moren) : genhuan)

export const readStyle = (imageStyle?: string | null) => parseRecord<Partial<PosterStyle>>(imageStyle) ?? {}

const lineLength = 16
const mostLines = 12

/** Wraps by length. Spaces are narrow, so a paragraph's first line gains half a character for each. */
export function posterLines(comment: string) {
  const lines: string[] = []
  for (const paragraph of comment.split(/[\r\n]+/)) {
    let room = lineLength + (paragraph.split(' ').length - 1) / 2
    let line = ''
    // By code points, so that an emoji at the end of a line stays whole.
    for (const character of paragraph) {
      if (line.length >= room) {
        lines.push(line)
        line = ''
        room = lineLength
      }
      line += character
    }
    if (line) lines.push(line)
  }
  if (lines.length <= mostLines) return lines
  return [...lines.slice(0, mostLines - 1), `${lines[mostLines - 1]!.slice(0, 20)}...`]
}

/** The poster's local file, on white when its background can't be had; undefined when the export fails. */
export async function drawManualPoster(style: PosterStyle) {
  const picture = await getNetworkImage(backgroundOf(style))
  const lines = posterLines(style.comment ?? '')
  const height = 47 + 20 * lines.length
  const top = 388 - height
  const text = { size: 15, weight: 500, color: style.color, maxWidth: 240 } as const
  return drawCard({ width: 300, height: 408, scale: devicePixelRatio || 1 }, (pen) => {
    pen.ground('#fff')
    pen.picture(picture, 0, 0, 300, 408)
    pen.box(15, top, 270, height, style.background)
    pen.lines(lines, 27, top + 25, 20, text)
    pen.text(`———${style.author ?? ''}`, 265, top + 30 + 20 * lines.length, { ...text, align: 'right' })
  }).catch(() => undefined)
}
