/*
 * Builds portrait pictures, 600 by 780, as SVG markup strings: a book lying on a table, an excerpt
 * or event poster, or a shop item. Each exported function picks a matching colour set, joins shape
 * strings and hands them to svg; whatever comes later in the list is painted over what came
 * before. Variation comes from a generator made from a text seed, or from a number taken modulo a
 * palette's length. Covers and scenes made elsewhere are nested through placed, and poster text is
 * broken into rows by wrap. No state is kept between calls, but within one picture the order of
 * random draws matters, because they share one generator.
 */
import { randomOf, type Random } from '../framework/random'
import type { BookCategory } from '../records/titles'
import { frontCover } from './covers'
import { scene } from './scenes'
import {
  branch,
  circle,
  column,
  columnHeight,
  group,
  hills,
  line,
  mix,
  path,
  rect,
  sans,
  serif,
  shade,
  svg,
  text,
} from './svg'

// Upright pictures such as people take and make with a phone.
const width = 600
const height = 780
const white = '#ffffff'
const black = '#000000'

/** A drawing as a part of another one, cut to its place. */
function placed(drawing: string, x: number, y: number, wide: number, high: number) {
  // The drawing must carry a double-quoted viewBox. Without one, exec returns null and the
  // destructuring throws.
  const [, size] = /viewBox="([^"]*)"/.exec(drawing)!
  // The old viewBox is kept as the inner coordinate system, so the drawing's own numbers stay
  // valid while x, y, width and height place it in the outer picture.
  const place = `x="${x}" y="${y}" width="${wide}" height="${high}" viewBox="${size}"`
  // Only the opening tag is swapped, and only if the string starts with it. With "slice" the
  // drawing is scaled until it covers the whole box and the overflow is cropped, so a different
  // aspect ratio leaves no empty strips.
  return drawing.replace(/^<svg[^>]*>/, `<svg ${place} preserveAspectRatio="xMidYMid slice">`)
}

/** Cuts a text into lines of about the same length, where the sense allows. */
function wrap(words: string, most: number) {
  // Starts with one empty row so that the loop can append to the last row from the start. The
  // lookbehind in the split keeps each punctuation mark at the end of its clause, so no row begins
  // with one here.
  const rows: string[] = ['']
  for (const part of words.split(/(?<=[，。；：！？、…])/)) {
    const last = rows[rows.length - 1]!
    // A new row starts only if the current one already holds text, so an overlong first clause
    // leaves no empty row before it. With most = 10, clauses of 4 and 5 characters share a row,
    // and a following one of 6 starts the next.
    if (last && last.length + part.length > most) rows.push('')
    rows[rows.length - 1] += part
  }
  // An empty text gives no rows at all, since the initial empty row is filtered out here.
  return rows.filter(Boolean).flatMap((row) => {
    // Dividing by most + 1 lets a row run one character over the limit, which spares a final
    // punctuation mark a row of its own. With most = 10, a row of 11 stays whole, 12 becomes 6 and
    // 6, and 23 becomes 8, 8 and 7.
    const parts = Math.ceil(row.length / (most + 1))
    const length = Math.ceil(row.length / parts)
    return Array.from({ length: parts }, (_, part) => row.slice(part * length, (part + 1) * length))
  })
}

/**
 * Each entry is picked as a whole so that its colours go together: ground fills the table, cloth
 * colours the runner and the cup, and leaf serves the card, the branch and the runner's stripes.
 */
const tables = [
  { ground: '#d9b48a', cloth: '#f4ece0', leaf: '#6b8f66' },
  { ground: '#e9ddcb', cloth: '#c7d6d3', leaf: '#7c9a6b' },
  { ground: '#b98d63', cloth: '#efe2cf', leaf: '#557f5c' },
  { ground: '#dfe4e2', cloth: '#f2cdb8', leaf: '#7fa06f' },
  { ground: '#c9bfd4', cloth: '#f5efe6', leaf: '#6f8f7a' },
  { ground: '#8fa9b0', cloth: '#f1e6d2', leaf: '#4f7a62' },
]

/**
 * The point x, y is the centre of the cup. The shadow goes first, shifted by 6 and 10, and the
 * handle starts inside the white disc so that only its outer end shows.
 */
const cupFromAbove = (x: number, y: number, colour: string, drink: string) =>
  circle(x + 6, y + 10, 74, black, 'opacity=".12"') +
  circle(x, y, 74, white) +
  line(`M${x + 50} ${y + 22}l34 16`, white, 17) +
  circle(x, y, 50, mix(colour, white, 0.3)) +
  circle(x, y, 42, drink) +
  path(`M${x - 22} ${y - 18}q20 -16 44 0`, white, 'opacity=".25"')

/**
 * Drawn around the centre of the left lens, with the right one 92 further on, so the turn pivots
 * on the left lens. The two pale discs are the glass; the single path retraces them as rims and
 * adds the bridge and both arms.
 */
const glasses = (x: number, y: number, turn: number) =>
  group(
    `transform="translate(${x} ${y}) rotate(${turn})"`,
    circle(0, 0, 36, white, 'opacity=".35"'),
    circle(92, 0, 36, white, 'opacity=".35"'),
    line(
      'M-36 0a36 36 0 1 0 72 0a36 36 0 1 0 -72 0M56 0a36 36 0 1 0 72 0a36 36 0 1 0 -72 0M36 -6q10 -10 20 0M-34 -12L-20 -96M126 -12L112 -96',
      '#4b4038',
      6,
    ),
  )

/**
 * The origin is the top left corner of the shaft, which is also the pivot. The dark point follows
 * the edges of the wooden cone: 10 before the tip, the cone's half height is 7.5 * 10 / 32, about
 * 2.3, hence 5.2 and 9.8 around the middle at 7.5.
 */
const pencil = (x: number, y: number, turn: number, colour: string) =>
  group(
    `transform="translate(${x} ${y}) rotate(${turn})"`,
    rect(0, 0, 190, 15, colour, 'rx="3"'),
    rect(-18, 0, 20, 15, '#e8a09a', 'rx="4"'),
    path('M190 0L222 7.500L190 15Z', '#f1d9b5'),
    path('M212 5.200L222 7.500L212 9.800Z', '#3c3a3a'),
  )

const card = (x: number, y: number, turn: number, colour: string) =>
  group(
    `transform="translate(${x} ${y}) rotate(${turn})"`,
    rect(0, 0, 170, 116, '#fffdf7', 'rx="3"'),
    rect(10, 10, 70, 96, mix(colour, white, 0.4)),
    line('M94 30h60M94 52h60M94 74h40', '#c9c0b2', 3),
  )

/** A book as it lies on somebody's table. */
export function bookPhoto(title: BookCategory, seed: string) {
  // One generator serves the whole picture, so an added, removed or moved draw can change
  // everything chosen after it for the same seed.
  const random = randomOf(seed)
  const { ground, cloth, leaf } = random.pick(tables)
  const turn = random.int(-9, 9)
  // These are functions rather than finished strings, so a thing makes its own random draws only
  // when it has been chosen and is called below.
  const things = [
    () =>
      cupFromAbove(
        random.int(470, 520),
        random.int(90, 130),
        cloth,
        random.pick(['#7a4f35', '#b8792f', '#a9b873']),
      ),
    () => glasses(random.int(40, 90), random.int(690, 720), random.int(-16, 8)),
    () =>
      pencil(
        random.int(300, 340),
        random.int(700, 735),
        random.int(-12, 6),
        random.pick(['#d9a33f', '#4f8a8a', '#c0604a']),
      ),
    () => card(random.int(-40, 10), random.int(30, 60), random.int(-14, -4), leaf),
    () => branch(random.int(30, 90), 800, 260, 30, 56, [leaf, mix(leaf, white, 0.3)], random.int(6, 20)),
  ]
  // The arguments are evaluated from left to right, so the cloth's turn is drawn before the things
  // are chosen. The book comes last and covers whatever reaches under it. Its shadow, page block
  // and cover share one group and turn together about 300, 390, practically the centre of the
  // cover; the page block is offset by 6 so that it shows at the right and lower edges.
  return svg(
    width,
    height,
    rect(0, 0, width, height, ground),
    ...[70, 190, 330, 470, 610, 720].map((y) =>
      line(`M0 ${y}C180 ${y - 12} 400 ${y + 14} 600 ${y}`, mix(ground, black, 0.12), 2.5, 'opacity=".5"'),
    ),
    group(
      `transform="rotate(${random.int(-24, 24)} 300 390)"`,
      rect(90, 60, 460, 720, cloth, 'opacity=".75"'),
      line('M112 60V780M528 60V780', mix(cloth, leaf, 0.3), 4, 'opacity=".6"'),
    ),
    ...random.some(things, 2).map((draw) => draw()),
    group(
      `transform="rotate(${turn} 300 390)"`,
      rect(138, 166, 348, 478, black, 'opacity=".18" rx="6"'),
      rect(132, 156, 348, 478, '#f4ead6', 'rx="4"'),
      placed(frontCover(title), 126, 150, 348, 478),
    ),
  )
}

/**
 * Some papers are dark with light ink, so the three colours have to be taken from the same entry
 * to keep the text readable.
 */
const papers = [
  { paper: '#f7f1e4', ink: '#3b3128', mark: '#b8563d' },
  { paper: '#e6ecea', ink: '#2f4241', mark: '#3f7a78' },
  { paper: '#2f3b4c', ink: '#f3ead6', mark: '#d9b26a' },
  { paper: '#f3e3da', ink: '#55342b', mark: '#c0604a' },
  { paper: '#e4e6f0', ink: '#34395a', mark: '#6d74ad' },
  { paper: '#3f4a3e', ink: '#f1eddc', mark: '#c9b76a' },
]

/** A line from a book as a poster; old Chinese texts are written from top to bottom. */
export function excerptPoster(title: BookCategory, words: string, variant = '') {
  // The words are not part of the seed: two excerpts from one book get the same colours unless the
  // variant differs.
  const random = randomOf(`${title.categoryName}!${variant}`)
  const { paper, ink, mark } = random.pick(papers)
  const source = [`《${title.categoryName}》`, title.author]
  // Both conditions are needed for the vertical layout. A classification of 0102 or 0203 qualifies
  // and 0104 does not, and a text above 34 characters goes to the horizontal layout whatever its
  // class.
  const isOld = /^(010[123]|02|03)/.test(title.classification2) && words.length <= 34
  // Three ranges based at 600, 648 and 696, each painted over the one before and mixed with a
  // smaller share of paper, so the nearer ones look stronger. Only the vertical layout shows them.
  const landscape = [0.82, 0.68, 0.5].map((share, place) =>
    hills(random, width, 600 + place * 48, 60, height, mix(mark, paper, share)),
  )
  if (isOld) {
    // The mark ending the whole text is dropped first, including ！ and ？. After wrapping, each
    // column loses only a closing ，。； or 、, so a question or exclamation inside the text keeps its
    // mark. For example, two clauses of 6 and 5 characters exceed 9 together, become two columns,
    // and the first then loses its comma.
    const columns = wrap(words.replace(/[，。；！？]$/, ''), 9).map((row) => row.replace(/[，。；、]$/, ''))
    // Columns run from right to left at 1.7 times the type size: at size 50 they stand at 500,
    // 415, 330 and 245. A fifth column brings the smaller size, which narrows the step to 71.4.
    const size = columns.length > 4 ? 42 : 50
    // The seal is placed from the measured height of the title column, so it moves down with a
    // longer title. Its square and its character use the same measurement and must be moved
    // together.
    return svg(
      width,
      height,
      rect(0, 0, width, height, paper),
      random.chance(0.5) ? circle(150, 200, 74, mix(mark, paper, 0.55)) : '',
      ...landscape,
      ...columns.map((row, place) =>
        column(500 - place * size * 1.7, 84, size, ink, row, `font-weight="600" ${serif}`),
      ),
      column(84, 96, 24, mark, title.categoryName, serif),
      rect(68, 112 + columnHeight(24, title.categoryName), 32, 32, mark, 'rx="4"'),
      text(84, 136 + columnHeight(24, title.categoryName), 20, paper, '书', `text-anchor="middle" ${serif}`),
    )
  }
  const rows = wrap(words, 10)
  const size = rows.length > 6 ? 38 : 46
  // Centres the block of rows around 384 but never starts above 236, leaving room for the large
  // quotation mark. Three rows at 46 start at 384 - 110.4 = 273.6; seven rows at 38 would start at
  // 171.2, so they are held at 236 and end at 600.8, above the short rule at 640.
  const start = Math.max(236, 384 - (rows.length * size * 1.6) / 2)
  return svg(
    width,
    height,
    rect(0, 0, width, height, paper),
    rect(30, 30, 540, 720, 'none', `stroke="${mark}" stroke-width="2" opacity=".5"`),
    text(52, 226, 190, mark, '“', `opacity=".85" ${serif}`),
    ...rows.map((row, place) =>
      text(68, start + place * size * 1.6, size, ink, row, `font-weight="600" ${serif}`),
    ),
    line('M70 640h60', mark, 4),
    text(60, 686, 25, ink, source[0]!, `opacity=".85" ${serif}`),
    text(70, 720, 20, ink, source[1]!, `opacity=".6" ${sans}`),
  )
}

/**
 * These must stay six-digit hex colours, because eventPoster appends two alpha digits to them.
 */
const banners = ['#24506b', '#a24b37', '#3f6b52', '#5a4a82', '#8a6228', '#2d6a6a']

/** The poster of an activity: what it is called, where it takes place, and a view of it. */
export function eventPoster(name: string, place: string, number: number) {
  // Expects a whole number from zero up; a negative or fractional one can miss the array.
  const colour = banners[number % banners.length]!
  // Splits at the full-width colon. Without one, head is the whole name and tail stays empty; with
  // several, only the part between the first two becomes the tail.
  const [head = '', tail = ''] = name.split('：')
  // A head of more than 12 characters is set alone, otherwise the whole name is. At most three
  // rows survive. If the tail does not appear complete in them, it takes the small line at the
  // bottom; otherwise that line shows the place.
  const rows = wrap(head.length > 12 ? head : name, 10).slice(0, 3)
  // The title grows upwards from a fixed foot: one row gives top = 608 and three give 484, yet the
  // last baseline is 648 in both cases, clear of the rule at 690.
  const top = 780 - 110 - rows.length * 62
  // The view ends at top - 46 and the veil at top - 45, so the fade from transparent to the banner
  // colour overlaps the lower edge by one unit and leaves no hard seam. The veil's name in the
  // definition and in the url must match.
  return svg(
    width,
    height,
    rect(0, 0, width, height, colour),
    placed(scene(`scene-${number + 20}`), 0, 0, width, top - 46),
    `<defs>${shade('veil', `${colour}00`, colour)}</defs>`,
    rect(0, top - 166, width, 121, 'url(#veil)'),
    ...rows.map((row, index) =>
      text(44, top + 40 + index * 62, 48, '#fffaf0', row, `font-weight="700" ${serif}`),
    ),
    line(`M46 ${690}h44`, '#f3c46b', 5),
    text(
      44,
      734,
      25,
      '#fffaf0',
      tail && !rows.join('').includes(tail) ? tail : place,
      `opacity=".85" ${sans}`,
    ),
  )
}

/**
 * Returns markup in the coordinates of the full picture. A drawing that needs no variation may
 * leave out the random parameter, and one with fixed colours may leave out both.
 */
type Thing = (colour: string, random: Random) => string

const tints = ['#e6ecf6', '#f6e9dc', '#e5eee4', '#f3e4e4', '#ebe6f3', '#e2eeee', '#f5efd9']
/**
 * Some drawings also read this list by fixed position, up to index 5, so reordering or shortening
 * it changes the blocks and the train as well as the main colours.
 */
const tones = ['#34577a', '#b9583f', '#4f7d5c', '#8b5f9a', '#c48a35', '#3c7f80', '#7a5a43']

/** Everything stands on the line y = 620, around x = 300. */
const things: Record<string, Thing> = {
  // The handle comes first so that the body hides its lower ends.
  bag: (colour) =>
    line('M220 300C220 170 380 170 380 300', mix(colour, white, 0.2), 16) +
    path('M150 290H450L470 620H130Z', mix(colour, '#f7f0e2', 0.82)) +
    path('M150 290H450L452 316H148Z', colour, 'opacity=".25"') +
    group(
      'transform="translate(300 440)"',
      path(
        'M-70 30C-40 16 -16 18 0 32C16 18 40 16 70 30V-34C40 -48 16 -46 0 -32C-16 -46 -40 -48 -70 -34Z',
        colour,
      ),
      line('M0 -30V30', white, 3),
    ) +
    text(300, 540, 26, colour, '慢慢读', `text-anchor="middle" letter-spacing="6" ${serif}`),
  notebook: (colour) =>
    group(
      'transform="rotate(-6 300 430)"',
      rect(172, 236, 268, 384, black, 'rx="10" opacity=".12"'),
      rect(160, 226, 268, 384, '#fbf5e8', 'rx="10"'),
      rect(156, 222, 264, 384, colour, 'rx="10"'),
      rect(156, 222, 34, 384, black, 'rx="8" opacity=".15"'),
      rect(382, 222, 10, 384, mix(colour, white, 0.5)),
      rect(226, 290, 122, 60, '#fbf5e8', 'rx="4"'),
      text(287, 329, 24, colour, '读书笔记', `text-anchor="middle" ${serif}`),
    ),
  // All four turn about 300, 820, a point below the picture, at -18, -6, 6 and 18 degrees, which
  // spreads them like a fan.
  bookmark: (colour) =>
    [0, 1, 2, 3]
      .map((place) => {
        // Picks tones 1, 3, 5 and 0 in turn with a growing share, 0 to 0.84, so the first bookmark
        // keeps the main colour and the later ones move away from it.
        const tone = mix(colour, tones[(place * 2 + 1) % tones.length]!, place * 0.28)
        return group(
          `transform="rotate(${-18 + place * 12} 300 820)"`,
          line('M300 262V214', tone, 4),
          circle(300, 204, 12, 'none', `stroke="${tone}" stroke-width="4"`),
          path('M262 262H338V590L300 566L262 590Z', tone),
          branch(300, 560, 220, 10, 34, [mix(tone, white, 0.65), mix(tone, white, 0.45)]),
        )
      })
      .join(''),
  // The beam of light is painted first so that the arm, shade and bulb stay on top of it.
  lamp: (colour) =>
    path('M330 300L180 620H520L440 280Z', '#ffe9b0', 'opacity=".55"') +
    line('M220 600L190 380L350 250', '#5a5652', 13) +
    circle(190, 380, 15, colour) +
    path('M300 250C330 190 420 190 460 262L338 330Z', colour) +
    circle(404, 304, 20, '#fff6d8') +
    rect(150, 598, 140, 22, '#5a5652', 'rx="11"'),
  mug: (colour) =>
    line('M404 400c74 -10 74 130 -10 122', mix(colour, white, 0.15), 24) +
    path('M180 350H420V560C420 596 396 620 360 620H240C204 620 180 596 180 560Z', colour) +
    `<ellipse cx="300" cy="350" rx="120" ry="22" fill="${mix(colour, black, 0.25)}"/><ellipse cx="300" cy="353" rx="102" ry="14" fill="#7a4f35"/>` +
    text(300, 500, 38, '#fdf6e6', '慢慢读', `text-anchor="middle" letter-spacing="6" ${serif}`) +
    line('M270 300c-14 -24 14 -34 0 -60M320 300c-14 -24 14 -34 0 -60', white, 7, 'opacity=".8"'),
  // Seven books fill the space between the uprights: the last starts at 138 + 6 * 46.5 = 417 and
  // ends at 462, just before the right upright at 464. Another book or a wider step would run into
  // it.
  bookends: (colour, random) =>
    rect(110, 430, 26, 190, '#a9774c', 'rx="4"') +
    rect(110, 594, 110, 26, '#a9774c', 'rx="4"') +
    rect(464, 430, 26, 190, '#a9774c', 'rx="4"') +
    rect(380, 594, 110, 26, '#a9774c', 'rx="4"') +
    [0, 1, 2, 3, 4, 5, 6]
      .map((place) => {
        // The top is worked out from the height, so books of different heights all end at 594, the
        // upper side of the bookends' feet.
        const high = random.int(200, 270)
        const tone = mix(tones[place % tones.length]!, colour, 0.25)
        return (
          rect(138 + place * 46.5, 594 - high, 45, high, tone, 'rx="3"') +
          rect(148 + place * 46.5, 614 - high, 25, 40, '#fbf2de', 'opacity=".8"')
        )
      })
      .join(''),
  // Each photo sits 14 inside its white card on every side. The replacement at the end adds the
  // card's index to sky and water both where they are defined and where a url refers to them, so
  // sky becomes sky0 on the first card and its references still match.
  postcards: (_colour, random) =>
    [-14, -4, 8]
      .map((turn, place) =>
        group(
          `transform="rotate(${turn} 300 500)"`,
          rect(118, 272 + place * 24, 364, 264, black, 'opacity=".1" rx="4"'),
          rect(112, 264 + place * 24, 364, 264, white, 'rx="4"'),
          // Names inside a drawing would meet those of its neighbours.
          placed(
            scene(`scene-${[1, 9, 17][place]! + random.int(0, 1) * 8}`),
            126,
            278 + place * 24,
            336,
            236,
          ).replace(/\b(sky|water)\b(?=[")])/g, `$1${place}`),
        ),
      )
      .join(''),
  tea: (colour) =>
    rect(200, 300, 200, 320, colour, 'rx="14"') +
    rect(190, 270, 220, 52, mix(colour, black, 0.2), 'rx="10"') +
    rect(230, 370, 140, 180, '#fbf4e3', 'rx="4"') +
    column(300, 392, 46, colour, '清茶', `font-weight="600" ${serif}`) +
    branch(300, 545, 50, 6, 24, ['#6b8f66', '#8fae7f']) +
    branch(470, 620, 150, 26, 44, ['#6b8f66', '#8fae7f', '#55785a'], 12),
  // The two halves mirror each other about x = 300, so the x values of matching points add up to
  // 600, as with 152 and 448. A change on one side needs its counterpart on the other.
  jacket: (colour) =>
    path(
      'M110 300C180 270 250 276 300 306C350 276 420 270 490 300V600C420 574 350 578 300 606C250 578 180 574 110 600Z',
      colour,
    ) +
    path('M128 290C190 262 256 268 300 296V590C256 566 190 562 128 584Z', '#fffaf0') +
    path('M472 290C410 262 344 268 300 296V590C344 566 410 562 472 584Z', '#f5ecda') +
    [0, 1, 2, 3, 4, 5]
      .map((row) =>
        line(
          `M152 ${334 + row * 36}C196 ${322 + row * 36} 240 ${326 + row * 36} 276 ${340 + row * 36}M448 ${334 + row * 36}C404 ${322 + row * 36} 360 ${326 + row * 36} 324 ${340 + row * 36}`,
          '#d8ccb8',
          4,
        ),
      )
      .join('') +
    path('M300 296h18v330l-9 -12l-9 12Z', mix(colour, '#d9573f', 0.5)),
  // Pieces 3 and 15, the top and bottom corners on the right, are shifted and turned about their
  // own centres. Knobs are added on the right except in the last column, and below except in the
  // last row, so the outer edge stays straight.
  puzzle: (colour, random) =>
    Array.from({ length: 16 }, (_, piece) => {
      // Column is the remainder by 4 and row the quotient: piece 6 lies in column 2, row 1, at
      // 302, 344. The step of 82 leaves a gap of 2 between the squares of 80.
      const [x, y] = [138 + (piece % 4) * 82, 262 + Math.floor(piece / 4) * 82]
      const loose = piece === 15 || piece === 3
      const tone = mix(random.pick(tones), colour, 0.45)
      return group(
        loose
          ? `transform="translate(26 ${piece === 3 ? -34 : 30}) rotate(${random.int(10, 24)} ${x + 40} ${y + 40})"`
          : '',
        rect(x, y, 80, 80, tone, 'rx="5"'),
        piece % 4 < 3 ? circle(x + 82, y + 40, 14, tone) : '',
        piece < 12 ? circle(x + 40, y + 82, 14, tone) : '',
      )
    }).join(''),
  pen: (colour) =>
    [0, 1, 2]
      .map((place) =>
        group(
          `transform="translate(${210 + place * 84} 250) rotate(${-8 + place * 8})"`,
          rect(0, 40, 30, 250, [colour, '#2f3640', mix(colour, white, 0.45)][place]!, 'rx="13"'),
          path('M3 286H27L15 348Z', '#d9b46a'),
          rect(26, 60, 8, 100, '#d9b46a', 'rx="4"'),
          rect(0, 168, 30, 8, '#d9b46a'),
        ),
      )
      .join(''),
  // The 28 dots form four weeks of seven. Index 16 is the marked day: column 2, row 2, so it is
  // drawn larger at 260, 498.
  calendar: (colour) =>
    path('M150 620L180 300H460L490 620Z', mix(colour, black, 0.3)) +
    rect(150, 280, 300, 318, '#fffdf6', 'rx="8"') +
    rect(150, 280, 300, 84, colour, 'rx="8"') +
    text(300, 338, 40, '#fffaf0', '白露', `text-anchor="middle" letter-spacing="10" ${serif}`) +
    [0, 1, 2, 3, 4, 5, 6, 7].map((ring) => line(`M${176 + ring * 35} 268v26`, '#6b625a', 6)).join('') +
    Array.from({ length: 28 }, (_, day) =>
      circle(
        180 + (day % 7) * 40,
        410 + Math.floor(day / 7) * 44,
        day === 16 ? 15 : 6,
        day === 16 ? colour : '#d5cab9',
      ),
    ).join(''),
  // Built from the bottom up: the first book covers 580 to 620 and each next one lies 42 higher, 2
  // more than its thickness.
  pile: (colour, random) =>
    Array.from({ length: 8 }, (_, book) => {
      // The width is needed before the position, since x centres the book on 300 and then shifts
      // it by up to 14 either way.
      const wide = random.int(250, 320)
      const [x, y] = [300 - wide / 2 + random.int(-14, 14), 580 - book * 42]
      // Steps of 3 through seven tones give 0, 3, 6, 2, 5, 1, 4, so neighbours differ and a tone
      // returns only with the eighth book.
      const tone = mix(tones[(book * 3) % tones.length]!, colour, 0.2)
      return (
        rect(x, y, wide, 40, tone, 'rx="5"') +
        rect(x + wide - 16, y + 6, 16, 28, '#fbf3e2') +
        rect(x + 34, y, 10, 40, mix(tone, white, 0.45))
      )
    }).join(''),
  // Takes no main colour, so pictures of this kind differ only in their ground.
  blocks: () =>
    rect(150, 520, 100, 100, tones[1]!, 'rx="8"') +
    rect(258, 520, 100, 100, tones[4]!, 'rx="8"') +
    path('M366 620V520H466V620H440A24 24 0 0 0 392 620Z', tones[2]!) +
    rect(200, 412, 100, 100, tones[0]!, 'rx="8"') +
    path('M308 512L358 416L408 512Z', tones[5]!) +
    circle(250, 360, 46, '#e3b04b') +
    text(200, 590, 56, '#fff8ea', '书', `text-anchor="middle" ${sans} font-weight="700"`),
  globe: (colour) =>
    line('M300 560V600', '#7a5a43', 16) +
    rect(220, 598, 160, 22, '#7a5a43', 'rx="11"') +
    line('M420 300A150 150 0 1 1 240 540', '#b08a5c', 12) +
    circle(300, 410, 128, mix(colour, '#a8d3e6', 0.7)) +
    path(
      'M220 350C260 300 310 310 320 350C330 392 280 384 270 430C262 470 226 450 206 420C196 396 204 370 220 350Z',
      '#8db57a',
    ) +
    path('M350 420C386 400 414 420 410 460C396 496 364 516 346 500C336 470 330 440 350 420Z', '#8db57a'),
  // The wheels come last to cover the lower edges of the wagon and engine; with centres at 586 and
  // a radius of 32 they reach down to 618.
  train: (colour) =>
    rect(120, 480, 140, 90, tones[4]!, 'rx="8"') +
    rect(290, 440, 90, 130, colour, 'rx="8"') +
    rect(380, 490, 110, 80, mix(colour, white, 0.2), 'rx="18"') +
    rect(308, 462, 52, 44, '#fff2d2', 'rx="6"') +
    rect(430, 440, 28, 56, tones[1]!, 'rx="4"') +
    rect(280, 424, 110, 20, tones[1]!, 'rx="8"') +
    line('M260 550h30', '#6b5646', 10) +
    [160, 222, 322, 392, 456]
      .map((x) => circle(x, 586, 32, '#7a5a43') + circle(x, 586, 12, '#e9d3b0'))
      .join(''),
  // Painted from back to front: ears before the head, body before the arms and feet, and the scarf
  // last, over the join of head and body.
  bear: () =>
    [236, 364].map((x) => circle(x, 290, 40, '#b98658') + circle(x, 290, 22, '#e9c9a3')).join('') +
    `<ellipse cx="300" cy="520" rx="112" ry="108" fill="#b98658"/><ellipse cx="300" cy="530" rx="66" ry="70" fill="#e9c9a3"/>` +
    circle(300, 360, 96, '#c39264') +
    [190, 410]
      .map(
        (x) =>
          `<ellipse cx="${x}" cy="480" rx="32" ry="54" fill="#b98658" transform="rotate(${x < 300 ? 28 : -28} ${x} 480)"/>`,
      )
      .join('') +
    [232, 368].map((x) => circle(x, 600, 40, '#b98658') + circle(x, 600, 20, '#e9c9a3')).join('') +
    `<ellipse cx="300" cy="392" rx="42" ry="32" fill="#f0d8b8"/>` +
    circle(264, 350, 8, '#3a2c24') +
    circle(336, 350, 8, '#3a2c24') +
    path('M286 378H314L300 394Z', '#3a2c24') +
    path('M262 446L300 460L338 446V480L300 466L262 480Z', '#b9483f'),
  // The speaker rings grow from 14 to 66 in steps of 13, which keeps them within the dark disc of
  // radius 74.
  radio: (colour) =>
    rect(120, 360, 360, 250, colour, 'rx="28"') +
    rect(140, 380, 320, 210, mix(colour, '#f7ecd6', 0.75), 'rx="18"') +
    circle(236, 486, 74, mix(colour, black, 0.3)) +
    Array.from({ length: 5 }, (_, ring) =>
      circle(236, 486, 14 + ring * 13, 'none', `stroke="${mix(colour, white, 0.3)}" stroke-width="4"`),
    ).join('') +
    rect(340, 420, 96, 40, '#fffaf0', 'rx="6"') +
    line('M350 440h76M388 426v28', '#c0604a', 4) +
    circle(362, 520, 20, colour) +
    circle(416, 520, 20, colour) +
    line('M180 360L260 230', '#8a8178', 7) +
    rect(160, 610, 40, 14, '#5a5652', 'rx="4"') +
    rect(400, 610, 40, 14, '#5a5652', 'rx="4"'),
}

/** Goods as a shop shows them: one thing on a plain ground. */
export function thingPhoto(kind: string, number: number) {
  const random = randomOf(`${kind}-${number}`)
  const ground = tints[number % tints.length]!
  // Kinds whose names differ in length can start at different tones. For "mug" and number 2 this
  // is (6 + 3) % 7 = 2, the green. Seven numbers in a row use every tone once, after which the
  // pairing of ground and colour repeats.
  const colour = tones[(number * 3 + kind.length) % tones.length]!
  // The kind must be a key of things, otherwise the call throws. Moving the drawing up by 24 puts
  // its base line of 620 at 596, on the soft shadow centred at 592.
  return svg(
    width,
    height,
    rect(0, 0, width, height, ground),
    rect(0, 530, width, 250, mix(ground, black, 0.05)),
    `<ellipse cx="300" cy="592" rx="210" ry="20" fill="#000000" opacity=".1"/>`,
    group('transform="translate(0 -24)"', things[kind]!(colour, random)),
  )
}
