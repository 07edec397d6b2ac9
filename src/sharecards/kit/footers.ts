import { productName, slogan } from './brand'
import type { Pen } from './pen'
import type { Picture } from './pictures'

/** The white footer on a dialog card's coloured ground; nothing without a code. */
export function drawBrandFooter(pen: Pen, code?: Picture) {
  if (!code) return
  const top = pen.height - 65
  pen.disc(41, top + 25, 25, '#fff')
  pen.drawCircleImage(code, 16, top, 25, ['#fff', 0.5])
  pen.rule(78, top + 10, 78, top + 40, '#fff')
  pen.text(productName, 93, top + 20, { size: 15, weight: 700, color: '#fff' })
  pen.text(slogan, 93, top + 40, { size: 12, color: '#fff' })
}

/** A poster's footer from the code's top edge; `left` and `textLeft` are those of the code and of the brand. */
export function drawPosterFooter(
  pen: Pen,
  code: Picture,
  top: number,
  { left = 65, size = 48, textLeft = 124 } = {},
) {
  pen.picture(code, left, top, size, size)
  pen.text(productName, textLeft, top + 20, { size: 15, weight: 700, color: '#333' })
  pen.text(slogan, textLeft, top + 40, { size: 12, color: '#888' })
}
