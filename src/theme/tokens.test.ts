import { expect, test } from 'vitest'
import { colors } from './tokens'

function luminance(color: string) {
  const [red, green, blue] = [1, 3, 5]
    .map((at) => parseInt(color.slice(at, at + 2), 16) / 255)
    .map((value) => (value <= 0.04045 ? value / 12.92 : ((value + 0.055) / 1.055) ** 2.4))
  return 0.2126 * red + 0.7152 * green + 0.0722 * blue
}

const { brand, success, price, danger, gold, teal, soft, faint, white, page, mute } = colors

test.each([
  ...Object.entries({ brand, success, price, danger, gold, teal }).map(([name, tones]) => ({
    name,
    text: tones.DEFAULT,
    grounds: [white, page, tones.tint],
  })),
  { name: 'soft', text: soft, grounds: [white, page, mute] },
  { name: 'faint', text: faint, grounds: [white, page] },
])('$name text is readable on its backgrounds', ({ text, grounds }) => {
  for (const ground of grounds) {
    expect((luminance(ground) + 0.05) / (luminance(text) + 0.05), ground).toBeGreaterThanOrEqual(4.5)
  }
})
