/*
 * Draws an EAN-13 barcode as SVG shapes with the number below. `ean13` turns the digits into a
 * string of modules, where 1 is a bar, and `barcode` paints a strip for each 1. The number must
 * have 13 digits; nothing here checks its length or check digit.
 */
import { rect, sans, text } from './svg'

const left = [
  '0001101',
  '0011001',
  '0010011',
  '0111101',
  '0100011',
  '0110001',
  '0101111',
  '0111011',
  '0110111',
  '0001011',
]
const parities = [
  '000000',
  '001011',
  '001101',
  '001110',
  '010011',
  '011001',
  '011100',
  '010101',
  '010110',
  '011010',
]

const flipped = (bits: string) => bits.replace(/./g, (bit) => (bit === '1' ? '0' : '1'))
const reversed = (bits: string) => [...bits].reverse().join('')

/** The bars of an EAN-13 number. */
function ean13(number: string) {
  const digits = [...number].map(Number)
  const parity = parities[digits[0]!]!
  // The first digit gets no bars of its own; it decides which of the next six are mirrored. A 0 is
  // then 0100111 instead of 0001101.
  const before = digits
    .slice(1, 7)
    .map((digit, place) => (parity[place] === '0' ? left[digit]! : reversed(flipped(left[digit]!))))
  const after = digits.slice(7).map((digit) => flipped(left[digit]!))
  // Guards and digits add up to 3 + 42 + 5 + 42 + 3 = 95 modules.
  return `101${before.join('')}01010${after.join('')}101`
}

export function barcode(number: string) {
  // 95 modules of 1.4 make 133, which leaves a margin of 12 on both sides of the 157 wide ground.
  const bars = [...ean13(number)].map((bit, place) =>
    bit === '1' ? rect(12 + place * 1.4, 10, 1.4, 56, '#1b1b1b') : '',
  )
  return [
    rect(0, 0, 157, 88, '#ffffff', 'rx="3"'),
    ...bars,
    text(78, 82, 13, '#1b1b1b', number, `text-anchor="middle" letter-spacing="1" ${sans}`),
  ].join('')
}
