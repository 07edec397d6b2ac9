/*
 * Builds pictures as strings of SVG markup, with nothing drawn on a canvas. The small helpers each
 * return one element, `hills` and `branch` compose several curves from them, and `svg` joins the
 * parts in the order given, so a later part covers an earlier one. Words are escaped in `text`,
 * while fills, ids and the `more` attributes go into the markup as they come.
 */
import type { Random } from '../framework/random'

export const serif = `font-family="'Noto Serif CJK SC','Source Han Serif SC','Songti SC','STSong','SimSun',serif"`
export const sans = `font-family="'PingFang SC','Noto Sans CJK SC','Microsoft YaHei',sans-serif"`

export const svg = (width: number, height: number, ...parts: string[]) =>
  `<svg xmlns="http://www.w3.org/2000/svg" width="${width}" height="${height}" viewBox="0 0 ${width} ${height}">${parts.join('')}</svg>`

export const rect = (x: number, y: number, width: number, height: number, fill: string, more = '') =>
  `<rect x="${short(x)}" y="${short(y)}" width="${short(width)}" height="${short(height)}" fill="${fill}" ${more}/>`

export const circle = (x: number, y: number, radius: number, fill: string, more = '') =>
  `<circle cx="${short(x)}" cy="${short(y)}" r="${short(radius)}" fill="${fill}" ${more}/>`

export const path = (d: string, fill: string, more = '') => `<path d="${d}" fill="${fill}" ${more}/>`

export const line = (d: string, stroke: string, width: number, more = '') =>
  `<path d="${d}" fill="none" stroke="${stroke}" stroke-width="${width}" stroke-linecap="round" stroke-linejoin="round" ${more}/>`

export const group = (more: string, ...parts: string[]) => `<g ${more}>${parts.join('')}</g>`

export const shade = (id: string, top: string, bottom: string) =>
  `<linearGradient id="${id}" x2="0" y2="1"><stop stop-color="${top}"/><stop offset="1" stop-color="${bottom}"/></linearGradient>`

export function text(x: number, y: number, size: number, fill: string, words: string, more = serif) {
  return `<text x="${short(x)}" y="${short(y)}" font-size="${short(size)}" fill="${fill}" ${more}>${escape(words)}</text>`
}

/** Words from top to bottom, each sign centred on `x`; `y` is the top edge. */
export function column(x: number, y: number, size: number, fill: string, words: string, more = serif) {
  // Spreading splits by code point, so a rare sign stored as two units stays whole. With `y` 0 and
  // `size` 100 the baselines fall at 88, 202 and 316.
  return [...words]
    .map((sign, place) =>
      text(x, y + size * (0.88 + place * 1.14), size, fill, sign, `text-anchor="middle" ${more}`),
    )
    .join('')
}

/**
 * Matches the spacing in `column`: two signs of size 100 give 222, which is 20 below the last
 * baseline at 202. Holds for at least one sign.
 */
export const columnHeight = (size: number, words: string) => size * ([...words].length * 1.14 - 0.06)

const escape = (words: string) => words.replace(/[&<>"]/g, (sign) => `&#${sign.charCodeAt(0)};`)

export const short = (value: number) => Math.round(value * 10) / 10

/** A soft range of hills across the width, closed at the bottom. */
export function hills(
  random: Random,
  width: number,
  top: number,
  height: number,
  bottom: number,
  fill: string,
  more = '',
) {
  const step = width / 4
  let d = `M0 ${bottom}V${short(top + random() * height)}`
  let before = top + random() * height
  for (let x = step; x <= width + 1; x += step) {
    const y = top + random() * height
    // Both control points lie halfway, one at the old height and one at the new, so neighbouring
    // curves meet level and without a kink.
    d += `C${short(x - step / 2)} ${short(before)} ${short(x - step / 2)} ${short(y)} ${short(x)} ${short(y)}`
    before = y
  }
  return path(`${d}V${bottom}Z`, fill, more)
}

/** A stalk with leaves on both sides, growing upwards from its foot. */
export function branch(
  x: number,
  y: number,
  length: number,
  lean: number,
  leaf: number,
  colours: string[],
  turn = 0,
) {
  const parts = [
    line(`M0 0Q${lean} ${-length / 2} ${lean * 0.6} ${-length}`, colours[0]!, Math.max(2, leaf / 11)),
  ]
  // A stalk shorter than 0.62 of a leaf gets 0 pairs, and the loop with its division is skipped.
  const pairs = Math.floor(length / (leaf * 0.62))
  for (let pair = 1; pair <= pairs; pair++) {
    const along = pair / pairs
    // The point at `along` on the very curve drawn for the stalk above; change both together, or
    // the leaves come off it.
    const [stemX, stemY] = [2 * along * (1 - along) * lean + along * along * lean * 0.6, -length * along]
    const size = leaf * (1.1 - along * 0.45)
    const shape = `M0 0C${short(size * 0.3)} ${short(-size * 0.42)} ${short(size * 0.8)} ${short(-size * 0.4)} ${short(size)} 0C${short(size * 0.8)} ${short(size * 0.22)} ${short(size * 0.3)} ${short(size * 0.24)} 0 0Z`
    // The two angles mirror each other around -90, straight up: halfway along they are -43 and
    // -137. The last pair is a single leaf at the tip.
    for (const side of pair === pairs ? [-88] : [-32 - along * 22, -148 + along * 22]) {
      const fill = colours[(pair + (side < -90 ? 1 : 0)) % colours.length]!
      parts.push(
        path(shape, fill, `transform="translate(${short(stemX)} ${short(stemY)}) rotate(${short(side)})"`),
      )
    }
  }
  return group(`transform="translate(${short(x)} ${short(y)}) rotate(${turn})"`, ...parts)
}

/** Mixes two colours; 0 gives the first. */
export function mix(one: string, other: string, share: number) {
  // Reads two hex digits from places 1, 3 and 5, so both colours must be written as `#rrggbb`.
  const channels = (colour: string) => [1, 3, 5].map((place) => parseInt(colour.slice(place, place + 2), 16))
  const to = channels(other)
  const mixed = channels(one).map((value, place) => Math.round(value + (to[place]! - value) * share))
  return `#${mixed.map((value) => value.toString(16).padStart(2, '0')).join('')}`
}
