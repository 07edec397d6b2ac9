import type { Pen } from '../kit/pen'

export const badgeWidth = (text: string) =>
  text.includes('.') ? 11 * (text.length - 1) + 18 : 11 * text.length + 16

/** A number on a white plate whose top left corner is (x, y). Returns where the text after it begins. */
export function drawNumberBadge(pen: Pen, text: string, x: number, y: number, color: string) {
  const width = badgeWidth(text)
  pen.box(x, y, width, 26, '#fff', { radius: 8 })
  // Centred, because digits differ in width from phone to phone.
  pen.text(text, x + width / 2, y + 21.5, { size: 22, color, align: 'center', maxWidth: width - 8 })
  return x + width + 6
}
