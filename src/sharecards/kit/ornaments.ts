import { clothOf } from '@/shell/components/coverColors'
import type { Pen } from './pen'
import type { Words } from './wrapping'

// The paths fill a square of 24.
const sparkle =
  'M12 0c1.2 7.5 4.5 10.8 12 12-7.5 1.2-10.8 4.5-12 12C10.8 16.5 7.5 13.2 0 12 7.5 10.8 10.8 7.5 12 0z'
const star = 'M12 1l3.4 7.2 7.8 1-5.7 5.4 1.4 7.8L12 18.6l-6.9 3.8 1.4-7.8L.8 9.2l7.8-1z'
const openBook =
  'M11.3 6C8.3 4 4 3.6 0 4.6v14c4-1 8.3-.6 11.3 1.4zM12.7 6C15.7 4 20 3.6 24 4.6v14c-4-1-8.3-.6-11.3 1.4z'

const ornament = (path: string) => (pen: Pen, x: number, y: number, size: number, color: string) =>
  pen.shape(path, x, y, color, size / 24)

export const drawSparkle = ornament(sparkle)
export const drawStar = ornament(star)
export const drawOpenBook = ornament(openBook)

/** The arrow that points at a code, in a box of 20 by 30. */
export const drawArrow = (pen: Pen, x: number, y: number) => pen.shape('M6 7l11 8-11 8z', x, y, '#1265EB')

/** Stands in for the cover of a book that has none. */
export function drawPlainCover(
  pen: Pen,
  [x, y, width, height]: [x: number, y: number, width: number, height: number],
  title: Words,
  author?: Words,
) {
  pen.box(x, y, width, height, clothOf(String(title ?? '')), { radius: 2 })
  pen.box(x + 3, y, 1, height, 'rgba(255, 255, 255, 0.25)')
  const inner = { width: width - 10, step: 15 }
  pen.paragraph(title, x + 8, y + 22, { size: 11, weight: 500, color: '#FDF3DF' }, { ...inner, most: 2 })
  pen.paragraph(author, x + 8, y + height - 15, { size: 9, color: '#FDF3DF' }, inner)
}
