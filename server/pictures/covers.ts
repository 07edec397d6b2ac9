/*
 * Draws the front, the back and the spine of a book as SVG pictures of 360 by 500. The three
 * exported functions start from bindingOf, which hashes the category name into a cloth and a paper
 * colour, so that the views of one book match, and picks a front design from the list for its
 * classification. A design turns a binding into SVG fragments in painting order, so later ones
 * cover earlier ones. Its random choices come from a generator made from the name and are used up
 * in the order the fragments are written.
 */
import { fixed } from '@/foundation/money'
import { hash, randomOf, type Random } from '../framework/random'
import type { BookCategory } from '../records/titles'
import { barcode } from './barcode'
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
  short,
  svg,
  text,
} from './svg'

/**
 * Designs also write these sizes as plain numbers, such as `H360` in the stitches and the rings
 * around 360, 500, so changing the constants alone would pull the drawings apart.
 */
const width = 360
const height = 500
const white = '#ffffff'
const ink = '#2b2723'

interface Binding {
  name: string
  author: string
  cloth: string
  /** The paper of labels, in a tint of its own. */
  paper: string
  /**
   * Each call moves this generator on. A call added or moved inside a design therefore changes the
   * choices that come after it in the same picture.
   */
  random: Random
}

/**
 * Picked by remainder, so a colour added, removed or moved here can give existing books another
 * cloth. The neighbours in the spine view are coloured from this list too.
 */
const cloths = [
  '#8a5a2b',
  '#4b3f72',
  '#2f5d62',
  '#2e4374',
  '#3f5e45',
  '#97503d',
  '#a8772f',
  '#4a5b6c',
  '#6e3b4f',
  '#5f6238',
  '#35393f',
  '#55779a',
  '#6d8577',
  '#ad6b61',
]
const papers = ['#fdf1d8', '#f6ecdd', '#f3ead7', '#faf3e6']

/**
 * A design listed twice is twice as likely: threadBound holds two of the five ancient places,
 * framed and botanical two each of the seven foreign ones. The designs are function declarations,
 * which are hoisted; a design written as a `const` arrow further down would not exist yet when
 * this table is built.
 */
const bindings: Record<string, ((binding: Binding) => string[])[]> = {
  ancient: [threadBound, label, landscape, threadBound, halfCloth],
  modern: [label, halfCloth, sun, landscape],
  foreign: [framed, botanical, label, sun, halfCloth, framed, botanical],
  child: [playful],
}

/**
 * Looked up by the second classification; a code that is not listed counts as ancient. The keys of
 * `bindings` are typed as plain strings, so the compiler does not notice a misspelt kind here, and
 * bindingOf would then find no designs.
 */
const kinds: Record<string, keyof typeof bindings> = {
  '0103': 'modern',
  '0104': 'modern',
  '0105': 'foreign',
  '0106': 'foreign',
  '0302': 'foreign',
  '0401': 'foreign',
  '0501': 'foreign',
  '0601': 'foreign',
}

/**
 * Different bits of one hash make the three choices, so that cloth, paper and design do not move
 * in step. With a hash of 100000 the cloth is 100000 % 14 = 12, the paper (100000 >>> 8) % 4 = 390
 * % 4 = 2, and an ancient title gets design (100000 >>> 12) % 5 = 24 % 5 = 4, halfCloth. The cloth
 * index needs a hash of zero or more, since it is taken without a shift.
 */
function bindingOf(title: BookCategory): Binding & { draw: (binding: Binding) => string[] } {
  const { categoryName: name, author } = title
  // The number only shuffles the cards: with this one neighbours on a shelf differ.
  const place = hash(`${name}/1043`)
  // The first classification is asked before the second, so a title under 09 is a children's book
  // whatever its second code says.
  const kind = title.classification1 === '09' ? 'child' : (kinds[title.classification2] ?? 'ancient')
  const designs = bindings[kind]!
  return {
    name,
    author,
    cloth: cloths[place % cloths.length]!,
    paper: papers[(place >>> 8) % papers.length]!,
    random: randomOf(name),
    draw: designs[(place >>> 12) % designs.length]!,
  }
}

export function frontCover(title: BookCategory) {
  const binding = bindingOf(title)
  // The binding is handed to its own `draw`; designs take the fields they need from it and ignore
  // the rest.
  return svg(width, height, ...binding.draw(binding))
}

/** Cloth with its spine at the left and light falling from above. */
const clothbound = (cloth: string) => [
  `<defs>${shade('cloth', mix(cloth, white, 0.06), mix(cloth, '#000000', 0.08))}</defs>`,
  rect(0, 0, width, height, 'url(#cloth)'),
  rect(0, 0, 22, height, '#000000', 'opacity=".2"'),
  rect(24, 0, 2, height, white, 'opacity=".28"'),
]

const fit = (words: string, largest: number, space: number) =>
  Math.min(largest, space / ([...words].length * 1.14))

/** Cloth with a pasted label and two soft circles. */
function label({ name, author, cloth, paper }: Binding) {
  // The size shrinks only for long names: three signs could take 300 / 3.42 = 87.7 and stay at 50,
  // while eight signs come down to 300 / 9.12 = 32.9.
  const size = fit(name, 50, 300)
  // The label grows with its title. Of the 42 added to the height, 21 lie above the column, which
  // is why it is placed at 63 on a label that begins at 42.
  const [wide, high] = [size + 38, columnHeight(size, name) + 42]
  return [
    ...clothbound(cloth),
    circle(268, 404, 142, white, 'opacity=".09"'),
    circle(326, 436, 96, white, 'opacity=".09"'),
    rect(62, 42, wide, high, paper, 'rx="3"'),
    rect(67, 47, wide - 10, high - 10, 'none', `rx="1" stroke="${cloth}" stroke-opacity=".35"`),
    column(62 + wide / 2, 63, size, mix(cloth, '#000000', 0.15), name, `${serif} font-weight="600"`),
    text(328, 464, 20, white, author, `text-anchor="end" opacity=".82" ${serif}`),
  ]
}

/** Stitched in the old way, with the title slip in the upper left corner. */
function threadBound({ name, author, cloth, paper }: Binding) {
  const size = fit(name, 44, 270)
  // A short title still gets a slip 250 high, so that the slip keeps its long, narrow shape.
  const [wide, high] = [size + 30, Math.max(columnHeight(size, name) + 64, 250)]
  // The heights mirror each other around the middle of the cover: 56 and 444, 78 and 422, 190 and
  // 310 each add up to 500.
  const stitches = [56, 78, 190, 310, 422, 444]
  // The weave has to lie over the cloth and under the thread and slip. Both inner frames stay
  // centred because the size shrinks by twice the inset: 5 with 10, 8.5 with 17. The author's
  // column is set from its end at 452 upwards, so the text that is measured and the text that is
  // drawn must be stripped of spaces and stops in the same way.
  return [
    `<defs><pattern id="weave" width="6" height="6" patternUnits="userSpaceOnUse"><path d="M0 1.5h3M3 4.5h3" stroke="#fff" stroke-opacity=".09" stroke-width="1.2"/></pattern></defs>`,
    rect(0, 0, width, height, mix(cloth, '#24344d', 0.35)),
    rect(0, 0, width, height, 'url(#weave)'),
    line(`M322 0V${height}`, paper, 2.4, 'opacity=".85"'),
    ...stitches.map((y) => line(`M322 ${y}H360`, paper, 2.4, 'opacity=".85"')),
    rect(40, 38, wide, high, paper),
    rect(45, 43, wide - 10, high - 10, 'none', `stroke="${ink}" stroke-opacity=".65" stroke-width="1.6"`),
    rect(48.5, 46.5, wide - 17, high - 17, 'none', `stroke="${ink}" stroke-opacity=".4" stroke-width=".7"`),
    column(40 + wide / 2, 66, size, ink, name, `${serif} font-weight="600"`),
    column(
      282,
      452 - columnHeight(17, author.replace(/[ 、]/g, '')),
      17,
      paper,
      author.replace(/[ 、]/g, ''),
      `opacity=".8" ${serif}`,
    ),
  ]
}

/** Ink hills under a pale sun, the author as a seal. */
function landscape({ name, author, cloth, random }: Binding) {
  const size = fit(name, 52, 290)
  const sky = mix(cloth, '#fbf6ec', 0.86)
  // Spreading splits by code point, so a rare sign made of two UTF-16 units stays whole. The
  // author must not be empty; the `!` only quiets the compiler.
  const sealed = [...author][0]!
  // The hills go from far to near, each covering the foot of the one before, while the share of
  // sky in their colour falls from 0.68 to 0.42 to none. The seal hangs below the title: its
  // square is 24 wide from 278, so its middle is the column's 290, and its top moves down with the
  // column height.
  return [
    `<defs>${shade('sky', mix(cloth, '#fbf6ec', 0.93), sky)}</defs>`,
    rect(0, 0, width, height, 'url(#sky)'),
    circle(104, 168, 44, mix('#d9674a', sky, 0.25)),
    hills(random, width, 268, 74, height, mix(cloth, sky, 0.68)),
    hills(random, width, 322, 66, height, mix(cloth, sky, 0.42)),
    hills(random, width, 392, 44, height, cloth),
    ...[0, 1, 2].map((bird) =>
      line(`M${150 + bird * 22} ${214 - bird * 13}q6 -6 9 0q4 -6 9 0`, cloth, 1.6, 'opacity=".6"'),
    ),
    column(290, 46, size, mix(cloth, '#000000', 0.35), name, `${serif} font-weight="600"`),
    rect(278, 60 + columnHeight(size, name), 24, 24, '#b8402e', 'rx="4"'),
    text(290, 78 + columnHeight(size, name), 16, '#fdf1e3', sealed, `text-anchor="middle" ${serif}`),
    text(32, 468, 18, '#ffffff', author, `opacity=".85" ${serif}`),
  ]
}

/** A cloth spine with paper boards. */
function halfCloth({ name, author, cloth, paper, random }: Binding) {
  const size = fit(name, 58, 330)
  const board = mix(cloth, paper, 0.88)
  const rings = random.int(4, 6)
  // Rings grow by 34 from a radius of 60 around the lower right corner and fade by 0.045 each: the
  // first has an opacity of 0.34, the fifth 0.16. The fading would reach zero at the ninth ring,
  // which limits how far their number can be raised.
  return [
    rect(0, 0, width, height, board),
    ...Array.from({ length: rings }, (_, ring) =>
      circle(
        360,
        500,
        60 + ring * 34,
        'none',
        `stroke="${cloth}" stroke-opacity="${short(0.34 - ring * 0.045)}" stroke-width="2"`,
      ),
    ),
    circle(360, 500, 40, cloth, 'opacity=".75"'),
    rect(0, 0, 112, height, cloth),
    rect(0, 0, 20, height, '#000000', 'opacity=".18"'),
    rect(112, 0, 3, height, '#000000', 'opacity=".1"'),
    line('M66 46V150', paper, 1.2, 'opacity=".5"'),
    column(66, 168, 19, paper, author.replace(/[ 、]/g, ''), `opacity=".9" ${serif}`),
    column(222, 52, size, mix(cloth, '#000000', 0.2), name, `${serif} font-weight="600"`),
  ]
}

/** Two plain fields, a large sun and water. */
function sun({ name, author, cloth, paper, random }: Binding) {
  const size = fit(name, 50, 330)
  const bright = random.pick(['#e9b872', '#e58f6b', '#f0d9a8', '#d9c3a0'])
  // The sun reaches down to 346 and the water begins at 300, so the water must be painted second
  // to make the sun set. It starts at 26, just right of the spine's bright edge.
  return [
    ...clothbound(cloth),
    circle(226, 246, 100, bright),
    rect(26, 300, 334, 200, mix(cloth, '#000000', 0.12)),
    ...Array.from({ length: 7 }, (_, wave) => {
      // Reflections get shorter and fainter on their way down: the first reaches 94 to each side
      // at height 318, the seventh 94 - 66 = 28 at 420. Both ends then shift on their own by up to
      // 8.
      const [half, y] = [94 - wave * 11, 318 + wave * 17]
      return line(
        `M${226 - half + random.int(-8, 8)} ${y}H${226 + half + random.int(-8, 8)}`,
        bright,
        4,
        `opacity="${short(0.85 - wave * 0.1)}"`,
      )
    }),
    column(76, 44, size, paper, name, `${serif} font-weight="600"`),
    text(328, 468, 19, paper, author, `text-anchor="end" opacity=".85" ${serif}`),
  ]
}

/** Cuts a long title where it breathes. */
function lines(name: string) {
  // A name is split at its dots, which are dropped: 汤姆·索亚历险记 becomes 汤姆 and 索亚历险记. Each further
  // dot gives a further row.
  if (name.includes('·')) return name.split('·')
  if (name.length <= 5) return [name]
  const place = name.search(/漫游|环游/)
  // A word for travelling begins the second row, so 八十天环游地球 is cut at 3 into 八十天 and 环游地球. Finding
  // it at 0 would leave an empty first row and is treated like not finding it. Otherwise the first
  // row takes the odd sign: seven signs become four and three.
  const half = place > 0 ? place : Math.ceil(name.length / 2)
  return [name.slice(0, half), name.slice(half)]
}

/** The classic library binding: gold frame, ornament and title on cloth. */
function framed({ name, author, cloth, random }: Binding) {
  const gold = '#e9d3a3'
  const rows = lines(name)
  // The longest row sets one size for all rows: four signs stay at 48, five give 230 / 5 = 46.
  // Rows run across here, so no extra spacing is reckoned in as `fit` does for columns.
  const size = Math.min(48, 230 / Math.max(...rows.map((row) => row.length)))
  const petals = random.pick([6, 8, 10, 12])
  // One petal is drawn pointing upwards and turned around the origin in equal steps, 45 degrees
  // for eight petals. The group below then moves the finished rosette to its place.
  const rosette = Array.from({ length: petals }, (_, petal) =>
    path(
      'M0 -10C9 -22 9 -38 0 -50C-9 -38 -9 -22 0 -10Z',
      gold,
      `opacity=".9" transform="rotate(${(petal * 360) / petals})"`,
    ),
  )
  // The ornament is drawn for the upper left corner. The transform turns it around its own origin
  // before moving it, so 90, 180 and 270 degrees make it point inwards at the other corners, taken
  // clockwise.
  const corner = (x: number, y: number, turn: number) =>
    group(
      `transform="translate(${x} ${y}) rotate(${turn})"`,
      line('M0 26C0 10 10 0 26 0M0 14C5 13 13 5 14 0', gold, 1.6),
      circle(9, 9, 2.4, gold),
    )
  // Everything is centred on 192, the middle of the frame from 46 to 338, and not on 180, because
  // the spine takes up the left edge.
  return [
    ...clothbound(cloth),
    rect(46, 26, 292, 448, 'none', `stroke="${gold}" stroke-width="2.4" rx="2"`),
    rect(54, 34, 276, 432, 'none', `stroke="${gold}" stroke-width=".9" rx="1"`),
    corner(62, 42, 0),
    corner(322, 42, 90),
    corner(322, 458, 180),
    corner(62, 458, 270),
    ...rows.map((row, place) =>
      text(192, 126 + place * size * 1.3, size, gold, row, `text-anchor="middle" ${serif} font-weight="600"`),
    ),
    group(
      'transform="translate(192 296)"',
      ...rosette,
      circle(0, 0, 6, gold),
      circle(
        0,
        0,
        62,
        'none',
        `stroke="${gold}" stroke-width="1.2" stroke-dasharray="1.5 7" stroke-linecap="round"`,
      ),
    ),
    text(192, 432, 19, gold, author, `text-anchor="middle" ${serif}`),
  ]
}

/** Light boards with a branch in the colour of the spine. */
function botanical({ name, author, cloth, random }: Binding) {
  const board = mix(cloth, '#fcf8ef', 0.88)
  const rows = lines(name)
  const size = Math.min(46, 250 / Math.max(...rows.map((row) => row.length)))
  // The second branch takes these shades in reverse. It reverses a copy, as `reverse` changes an
  // array in place and the third branch needs the first order again.
  const leaves = [cloth, mix(cloth, board, 0.35), mix(cloth, board, 0.58)]
  const berry = random.pick(['#c9573f', '#d99a3d', '#b85c7a'])
  // Berries follow the branches so that they lie on the leaves. The short rule and the author hang
  // from the last title row: at a size of 46 a second row moves both down by 46 * 1.28 = 58.9.
  return [
    rect(0, 0, width, height, board),
    rect(0, 0, 22, height, cloth),
    rect(22, 0, 2, height, '#000000', 'opacity=".08"'),
    branch(238, 520, 300, random.int(-50, -20), 62, leaves, 10),
    branch(300, 530, 210, 30, 48, [...leaves].reverse(), 18),
    branch(130, 528, 170, -26, 44, leaves, -16),
    ...Array.from({ length: 7 }, () =>
      circle(random.int(120, 330), random.int(270, 440), random.int(4, 7), berry),
    ),
    ...rows.map((row, place) =>
      text(
        54,
        96 + place * size * 1.28,
        size,
        mix(cloth, '#000000', 0.25),
        row,
        `${serif} font-weight="600"`,
      ),
    ),
    line(`M56 ${112 + (rows.length - 1) * size * 1.28}h42`, berry, 3),
    text(54, 146 + (rows.length - 1) * size * 1.28, 19, mix(cloth, '#000000', 0.1), author, serif),
  ]
}

/**
 * Names must match exactly, dots included. A book that is not listed gets one of the same five
 * pictures by chance.
 */
const subjects: Record<string, 'boat' | 'balloon' | 'planet' | 'house' | 'tree'> = {
  海底两万里: 'boat',
  金银岛: 'boat',
  '汤姆·索亚历险记': 'boat',
  八十天环游地球: 'balloon',
  小王子: 'planet',
  绿山墙的安妮: 'house',
  柳林风声: 'tree',
}

/** For children: hills, stars and a round title. */
function playful({ name, author, cloth, random }: Binding) {
  const [sky, ground, bright] = random.pick([
    ['#cfe6ef', '#7fae8a', '#f3b24c'],
    ['#f9ddc4', '#d98c6a', '#4f8f95'],
    ['#2f4a73', '#466b8f', '#f6d27a'],
    ['#dfe8c8', '#8fb06a', '#e3795a'],
    ['#e3d9ee', '#9c86bb', '#f0a35e'],
  ])
  // The dark palette is recognised by its sky colour, so this string has to change together with
  // the one in the list above. It decides on pale lettering, a crescent and twelve stars in place
  // of four.
  const night = sky === '#2f4a73'
  const rows = lines(name)
  const size = Math.min(60, 290 / Math.max(...rows.map((row) => row.length)))
  const words = night ? '#fdf3d8' : mix(cloth, '#2b2b3a', 0.55)
  const star = (x: number, y: number, scale: number) =>
    path(
      'M0 -10L2.6 -3 10 -2.4 4.2 2.4 6.2 10 0 5.8 -6.2 10 -4.2 2.4 -10 -2.4 -2.6 -3Z',
      bright,
      `transform="translate(${x} ${y}) scale(${scale})"`,
    )
  // All five pictures are built on each call and one is used. That leaves the random sequence
  // alone, because none of them draws from it. Each is drawn around its own origin and placed by
  // its group.
  const things = {
    planet: group(
      'transform="translate(190 404)"',
      circle(0, 0, 78, mix(bright!, '#ffffff', 0.35)),
      circle(-26, -22, 11, bright!, 'opacity=".5"'),
      circle(30, 4, 15, bright!, 'opacity=".5"'),
      line('M6 -78V-120', '#4f7f57', 4),
      path('M6 -96C20 -110 28 -104 30 -100C22 -92 12 -92 6 -96Z', '#4f7f57'),
      circle(6, -128, 13, '#d8504a'),
      line('M0 -130q6 -7 11 0q-2 7 -8 4', '#f6b3a6', 2),
    ),
    boat: group(
      'transform="translate(196 372)"',
      path('M-58 0H58L40 30H-40Z', '#b5563f'),
      line('M0 0V-96', '#6b4a35', 5),
      path('M6 -92L52 -12H6Z', '#fffaf0'),
      path('M-6 -78L-42 -12H-6Z', bright),
    ),
    house: group(
      'transform="translate(208 352)"',
      rect(-40, -34, 80, 66, '#fff6e6'),
      path('M-54 -32L0 -80 54 -32Z', '#c95f49'),
      rect(-12, 0, 24, 32, '#7a5540', 'rx="12"'),
      circle(24, -10, 8, bright),
    ),
    balloon: group(
      'transform="translate(214 280)"',
      path('M0 -70C50 -70 58 -18 22 22H-22C-58 -18 -50 -70 0 -70Z', '#d9654f'),
      path('M0 -70C20 -70 24 -18 9 22H-9C-24 -18 -20 -70 0 -70Z', '#fbe3b5'),
      line('M-18 24L-11 44M18 24L11 44', '#6b4a35', 2),
      rect(-13, 44, 26, 18, '#8a5f3f', 'rx="4"'),
    ),
    tree: group(
      'transform="translate(220 372)"',
      rect(-7, -50, 14, 60, '#80583f'),
      circle(0, -82, 46, mix(ground!, '#1f4a3a', 0.35)),
      circle(-30, -58, 30, mix(ground!, '#1f4a3a', 0.25)),
      circle(30, -56, 32, mix(ground!, '#1f4a3a', 0.3)),
      circle(14, -92, 6, '#e8624a'),
      circle(-18, -70, 6, '#e8624a'),
      circle(28, -62, 6, '#e8624a'),
    ),
  }
  // A listed name skips the random pick, so adding a book to `subjects` also changes the stars and
  // hills that are drawn after this line.
  const thing = things[subjects[name] ?? random.pick(Object.keys(things) as (keyof typeof things)[])]
  // The crescent is a moon partly covered by a circle in the colour of the sky, which works
  // because this sky is one flat colour. The picture stands between the first and second hills, so
  // the nearer ones can hide its foot.
  return [
    rect(0, 0, width, height, sky!),
    night
      ? circle(288, 214, 34, bright!) + circle(274, 206, 32, sky!)
      : circle(292, 222, 36, bright!, 'opacity=".9"'),
    ...Array.from({ length: night ? 12 : 4 }, () =>
      star(random.int(36, 240), random.int(180, 290), random() * 0.6 + 0.4),
    ),
    hills(random, width, 330, 50, height, mix(ground!, sky!, 0.4)),
    thing,
    hills(random, width, 384, 30, height, ground!),
    hills(random, width, 428, 24, height, mix(ground!, '#2b3a3a', 0.22)),
    rect(0, 0, 16, height, '#000000', 'opacity=".1"'),
    ...rows.map((row, place) =>
      text(36, 88 + place * size * 1.2, size, words, row, `${sans} font-weight="800"`),
    ),
    text(36, 474, 18, '#fffaf0', author, `${sans} font-weight="500"`),
  ]
}

/** Lines of so many signs; a stop may hang over the end but never begins a line. */
const wrapped = (words: string, length: number) =>
  words.match(new RegExp(`.{1,${length}}[，。、；：！？”》]*`, 'gsu')) ?? []

/** The back with a few words and the bar code, which can be scanned. */
export function backCover(title: BookCategory) {
  const { cloth, paper } = bindingOf(title)
  const heading = wrapped(title.recommendation, 13)
  // The introduction is cut after eight rows to leave room for the bar code and the price.
  const rows = wrapped(title.contentIntroduction, 15).slice(0, 8)
  // Everything under the heading hangs from this height. Two heading rows give 126: the rule lies
  // at 118 and the introduction runs from 154 to at most 343, above the bar code at 374. An empty
  // recommendation gives no rows and 66.
  const below = 66 + heading.length * 30
  // Seen from behind, a book has its spine on the right, so the dark strip lies there and not on
  // the left as on the front.
  return svg(
    width,
    height,
    rect(0, 0, width, height, cloth),
    rect(width - 22, 0, 22, height, '#000000', 'opacity=".18"'),
    ...heading.map((row, place) => text(36, 70 + place * 30, 21, paper, row, `${serif} font-weight="600"`)),
    line(`M37 ${below - 8}h36`, paper, 2, 'opacity=".6"'),
    ...rows.map((row, place) => text(36, below + 28 + place * 27, 18, paper, row, `opacity=".86" ${serif}`)),
    group('transform="translate(36 374)"', barcode(title.isbnCode)),
    text(
      318,
      456,
      16,
      paper,
      `定价：${fixed(title.fixedPrice)}元`,
      `text-anchor="end" opacity=".85" ${serif}`,
    ),
  )
}

/** The book seen from its spine, standing between two neighbours. */
export function spine(title: BookCategory) {
  const { cloth, paper, name, author, random } = bindingOf(title)
  const size = fit(name, 40, 250)
  // All books stand on the board at 452, so a neighbour is given its top and its height follows: a
  // top of 92 makes it 360 high. Its colour is half mixed with the background to keep it behind
  // the book itself.
  const neighbour = (x: number, wide: number, top: number) =>
    rect(x, top, wide, 452 - top, mix(random.pick(cloths), '#f1ece3', 0.5), 'rx="3"')
  // The book spans 140 to 224, so its lettering is centred on 182. At most five signs of the
  // author are shown, and they are set to end at 412, above the lower pair of bands.
  return svg(
    width,
    height,
    rect(0, 0, width, height, '#f1ece3'),
    neighbour(28, 46, 92),
    neighbour(78, 58, 66),
    neighbour(228, 50, 84),
    neighbour(282, 42, 112),
    rect(140, 40, 84, 412, cloth, 'rx="3"'),
    rect(140, 40, 12, 412, '#000000', 'opacity=".14"'),
    ...[62, 68, 424, 430].map((y) => rect(140, y, 84, 2, paper, 'opacity=".7"')),
    column(182, 88, size, paper, name, `${serif} font-weight="600"`),
    column(
      182,
      412 - columnHeight(14, author.slice(0, 5)),
      14,
      paper,
      author.slice(0, 5),
      `opacity=".85" ${serif}`,
    ),
    rect(0, 452, width, 48, '#cdb497'),
    rect(0, 452, width, 5, '#b79b7b'),
  )
}
