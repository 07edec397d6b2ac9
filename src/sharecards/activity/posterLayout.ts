import { colors } from '@/theme/tokens'
import { getExpireDate } from '../kit/activityCode'
import { drawArrow } from '../kit/ornaments'
import { measure, type Pen } from '../kit/pen'
import { heightAt, type Picture } from '../kit/pictures'
import { breakTextLines } from '../kit/wrapping'
import type { PosterContent, RowLabel } from './posterContent'

const width = 375
const margin = 10
const inner = width - 2 * margin
const body = { size: 14, color: '#333' }
const lineHeight = 16.8
const rowStep = 21.8
const labelLeft = 32

const styles = {
  activity: { color: '#666', lineStep: 26.8, afterText: 0, rowHeight: 33.8, rowBaseline: 11.8 },
  summary: { color: '#333', lineStep: 21.8, afterText: 15, rowHeight: 30.8, rowBaseline: 10.8 },
}

// Outlines in a square of 24.
const ring = 'M12 1a11 11 0 1 0 0 22a11 11 0 1 0 0-22'
const icons: Record<RowLabel, string> = {
  '书阁：': 'M2 11L12 2l10 9v11H2zM9 22v-8h6v8',
  '时间：': `${ring}M12 6v6l4 3`,
  '地点：': 'M12 23L5.6 16a8.8 8.8 0 1 1 12.8 0zM12 7a3 3 0 1 0 0 6a3 3 0 1 0 0-6',
  '费用：': `${ring}M8 6l4 5l4-5M12 11v8M8 12h8M8 15.5h8`,
}

const wrap = (text: string, room: number) => breakTextLines(text, room, measure(body))
const valueLeft = (label: RowLabel) => labelLeft + measure(body)(label)
const valueLines = (label: RowLabel, value: string) => wrap(value, width - margin - valueLeft(label))

/** Places a poster's content; `pictures` holds those that could be had. The result is what `drawCard` needs. */
export function layOutPoster(content: PosterContent, pictures: ReadonlyMap<string, Picture>, code?: Picture) {
  const { kind, blocks, promotion, rows } = content
  const style = styles[kind]
  const strokes: ((pen: Pen) => void)[] = []
  let y = 54

  /** Draws at the cursor and moves it down. */
  function place(height: number, draw: (pen: Pen, top: number) => unknown) {
    const top = y
    strokes.push((pen) => draw(pen, top))
    y += height
  }

  const divider = (gap = 20) => place(gap, (pen, top) => pen.rule(margin, top, width - margin, top, '#ccc'))

  function picture(image: string) {
    const found = pictures.get(image)
    const height = found ? heightAt(found, inner) : 0
    place(height + 20, (pen, top) => pen.picture(found, margin, top, inner, height))
  }

  function text(words: string) {
    const lines = words.split(/\r?\n/).flatMap((line) => wrap(line, inner))
    place(lines.length * style.lineStep + style.afterText, (pen, top) =>
      pen.lines(lines, margin, top + lineHeight, style.lineStep, { ...body, color: style.color }),
    )
  }

  function row(label: RowLabel, value: string) {
    const lines = valueLines(label, value)
    place(style.rowHeight + Math.max(0, lines.length - 1) * rowStep, (pen, top) => {
      drawIcon(pen, icons[label], top)
      pen.text(label, labelLeft, top + style.rowBaseline, body)
      pen.lines(lines, valueLeft(label), top + style.rowBaseline, rowStep, body)
    })
  }

  divider()
  for (const { type, value } of blocks) {
    if (type === 'text') text(value)
    else picture(value)
  }
  if (kind === 'activity' && blocks.length) {
    y += 10
    divider()
  }
  promotion.forEach(picture)
  const rowsTop = y
  divider()
  // A row of the user's registrations names no place and no fee.
  for (const [label, value] of rows) if (value) row(label, value)

  if (content.signUp) {
    divider(39.2)
    place(170, (pen, top) => drawSignUp(pen, top, code))
  } else if (kind === 'summary') {
    divider(30)
    place(25, (pen, top) =>
      pen.text('期待与你下次再见～', width / 2, top + 11.8, { ...body, align: 'center' }),
    )
  }

  return {
    width,
    // The allowance leaves a white margin; with empty rows it can fall short of what is drawn.
    height: Math.max(y, rowsTop + allowance(content)),
    paint(pen: Pen) {
      pen.ground('#fff')
      pen.text(content.title, margin, 34, { size: 20, color: '#333', maxWidth: inner })
      for (const stroke of strokes) stroke(pen)
    },
  }
}

/** The room that a poster is given below its pictures. */
function allowance({ kind, rows, promotion, signUp }: PosterContent) {
  const lines = rows.flatMap(([label, value]) =>
    kind === 'summary' ? valueLines(label, value) : wrap(value, width - 100),
  )
  const forRows = lines.length * rowStep + rows.length * 20
  return forRows + (kind === 'summary' ? 96.8 : promotion.length * 20 + (signUp ? 200 : 0))
}

function drawIcon(pen: Pen, path: string, top: number) {
  pen.with((context) => {
    context.translate(margin, top)
    context.scale(0.5, 0.5)
    Object.assign(context, { strokeStyle: colors.brand.DEFAULT, lineWidth: 2, lineJoin: 'round' })
    context.stroke(new Path2D(path))
  })
}

function drawSignUp(pen: Pen, top: number, code?: Picture) {
  const textWidth = pen.text('扫描二维码报名', labelLeft, top + 60, { ...body, size: 16 })
  drawArrow(pen, labelLeft + textWidth + 10, top + 40)
  pen.picture(code, width - 170, top, 120, 120)
  const expiry = `此二维码将于 ${getExpireDate()} 后失效`
  pen.text(expiry, width / 2, top + 160, { size: 14, color: '#999', align: 'center' })
}
