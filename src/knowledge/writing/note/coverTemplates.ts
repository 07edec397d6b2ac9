export const coverSize = { width: 260, height: 300 }

const box = (x: number, y: number, width: number, height: number, fill: string, radius = 0) =>
  `<rect x="${x}" y="${y}" width="${width}" height="${height}" rx="${radius}" fill="${fill}"/>`
const disc = (x: number, y: number, radius: number, fill: string) =>
  `<circle cx="${x}" cy="${y}" r="${radius}" fill="${fill}"/>`
const shape = (path: string, fill: string) => `<path d="${path}" fill="${fill}"/>`
const stroke = (path: string, color: string, width = 1) =>
  `<path d="${path}" fill="none" stroke="${color}" stroke-width="${width}"/>`
const times = (count: number, piece: (index: number) => string) =>
  Array.from({ length: count }, (_, index) => piece(index)).join('')

const sheet = box(18, 16, 224, 268, '#fff', 12)
/** A rule under each line of the text. */
const ruled = (color: string) =>
  stroke(
    times(7, (row) => `M34 ${64 + 35 * row}h192`),
    color,
  )
const squared = (color: string) =>
  stroke(
    times(15, (at) => `M0 ${at * 20 + 10}h260M${at * 20 + 10} 0v300`),
    color,
  )

function template(color: string, paper: string, ...parts: string[]) {
  const drawing = `<svg xmlns="http://www.w3.org/2000/svg" width="780" height="900" viewBox="0 0 260 300">${box(0, 0, 260, 300, paper)}${parts.join('')}</svg>`
  return { color, picture: `data:image/svg+xml,${encodeURIComponent(drawing)}` }
}

/** The papers on which a note without pictures is written, each with its ink. */
export const coverTemplates = [
  template(
    '#005308',
    '#EAF6E4',
    shape('M0 268q60-36 130-4t130-14v50H0z', '#D3EBC9'),
    shape('M0 288q80-26 150-4t110-6v22H0z', '#B5DDA8'),
    shape('M258 2q-44 0-40 36 38 2 40-36z', '#B5DDA8'),
  ),
  template('#426D99', '#F1F7FD', squared('#DDE9F6')),
  template('#000000', '#FFFDF6', ruled('#E7E0CC'), stroke('M28 0v300', '#F1B9B2')),
  template('#31446C', '#C9D5EC', sheet, box(100, 8, 60, 16, '#9DB1DA', 2)),
  template('#E17400', '#FFF8E3', disc(250, 10, 56, '#FFEDB8'), disc(6, 298, 40, '#FFE3A0')),
  template('#000000', '#FFEE9E', box(0, 0, 260, 18, '#FBE275'), shape('M260 270l-30 30v-30z', '#E9C94B')),
  template('#EF6216', '#FFDCC7', disc(0, 0, 60, '#FFC3A1'), disc(260, 300, 70, '#FFC3A1'), sheet),
  template('#430E94', '#F4EEFF', disc(244, 282, 70, '#E6D9FF'), disc(8, 8, 34, '#DCCBFF')),
  template(
    '#000000',
    '#FAFAFA',
    stroke('M14 14h232v272H14z', '#222', 2),
    stroke('M19 19h222v262H19z', '#222', 0.6),
  ),
  template('#1C50C0', '#1C50C0', squared('#3565CB'), sheet),
  template(
    '#2965C9',
    '#F7FBFF',
    ruled('#D5E5FA'),
    times(7, (hole) => disc(16, 45 + 35 * hole, 5, '#C3D8F5')),
  ),
  template(
    '#040404',
    '#F0E6D6',
    disc(226, 240, 16, '#EBC3A8'),
    shape('M0 300l70-42 40 22 62-36 88 44v12z', '#DDCFB8'),
  ),
]
