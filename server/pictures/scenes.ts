/*
 * Paints calm scenes and views of a pavilion as SVG pictures of 800 by 600. Two exported functions
 * choose a mood, add a generator made from the id, and hand both to one scene function. The scenes
 * are put together from shared pieces such as shelves, plants, cups and piles, which return SVG
 * text. Painting order is the only depth there is, and random values are used up in the order the
 * pieces are written, so moving a piece can change both what it covers and how later pieces look.
 */
import { randomOf, type Random } from '../framework/random'
import { hasCabinets, isForChildren, type BookWarehouse } from '@/foundation/records/bookWarehouse'
import {
  branch,
  circle,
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
 * Coordinates in the scenes are written out for this size, such as the ground curve in parkBench
 * that ends at 800, so the two constants cannot be changed on their own.
 */
const width = 800
const height = 600
const white = '#ffffff'

const spines = [
  '#c4694a',
  '#d9a34a',
  '#5e8a72',
  '#3f6f93',
  '#7d6a9e',
  '#b8566a',
  '#e3d3b4',
  '#4b5560',
  '#8fb0b5',
  '#a98052',
  '#f0e6d2',
  '#6d8f4f',
]

/**
 * The colours of a scene together with its source of chance. `sky` holds the upper colour first
 * and the lower one second, the order in which the gradients take them.
 */
interface Mood {
  wall: string
  wood: string
  accent: string
  sky: [string, string]
  random: Random
}

/**
 * The generator is left out because these moods are shared between pictures; each picture adds one
 * of its own to a copy.
 */
const moods: Omit<Mood, 'random'>[] = [
  { wall: '#f3e9da', wood: '#b58a5f', accent: '#3f7a78', sky: ['#cfe4ef', '#f7efe0'] },
  { wall: '#e3ebe6', wood: '#a97f56', accent: '#c96f4a', sky: ['#f7dcc3', '#fdf3e2'] },
  { wall: '#e8e6f1', wood: '#9c7350', accent: '#5b6ea8', sky: ['#d9dcf1', '#f9e9e4'] },
  { wall: '#f5e4d8', wood: '#a3714d', accent: '#4f7f5b', sky: ['#bfe0dd', '#f3f6e6'] },
  { wall: '#dfe9f0', wood: '#b3926a', accent: '#d08a3c', sky: ['#b9d6ec', '#eef5f6'] },
]

/**
 * The parts are painted in the order given, so a scene lists its background first.
 */
const draw = (...parts: string[]) => svg(width, height, ...parts)

/** A row of books on a board: upright, now and then one leaning or a small pile. */
function books(random: Random, from: number, to: number, board: number, tallest: number) {
  const parts: string[] = []
  let x = from
  // Room is tested before a width is drawn, so a last book begun just before the limit can end a
  // little past `to`. Callers leave a margin for it.
  while (x < to - 18) {
    // One number decides between the three cases: below 0.08 a pile, above 0.95 a leaning book,
    // otherwise an upright one. Where the room is too small for a pile or a leaning book, an
    // upright one takes its place.
    const kind = random()
    if (kind < 0.08 && to - x > 90) {
      let y = board
      // The pile grows upwards from the board: each book is 14 high and sits 15 above the last,
      // leaving a thin gap.
      for (let pile = random.int(2, 4); pile > 0; pile--) {
        y -= 15
        parts.push(rect(x + 4 + random.int(0, 10), y, 62, 14, random.pick(spines), 'rx="2"'))
      }
      // Books in a pile begin at most 14 to the right and are 62 wide, so 84 clears the widest
      // case of 76.
      x += 84
      continue
    }
    const wide = random.int(13, 27)
    // Books reach between 68 and 100 percent of the tallest: with 72 that is 49 to 72.
    const high = tallest * (0.68 + random() * 0.32)
    const colour = random.pick(spines)
    // A leaning book needs more than 70 of free width, because its top swings out to the right.
    const lean = kind > 0.95 && to - x > 70 ? 12 : 0
    if (lean) x += 8
    // The turn is made around the book's lower left corner, so that corner stays on the board. The
    // pale strip belongs to the same group and turns with the book.
    parts.push(
      group(
        lean ? `transform="rotate(${lean} ${short(x)} ${board})"` : '',
        rect(x, board - high, wide, high, colour, 'rx="1.5"'),
        rect(
          x + wide * 0.22,
          board - high * 0.82,
          wide * 0.56,
          high * 0.2,
          mix(colour, white, 0.55),
          'opacity=".8"',
        ),
      ),
    )
    // Turned by 12 degrees, a book's top moves right by about 0.21 of its height; stepping on by
    // 0.24 of the tallest keeps the next book clear of it. For 72 that is 17.3.
    x += wide + (lean ? tallest * 0.24 : 1.5)
  }
  return parts.join('')
}

const shelf = (
  random: Random,
  x: number,
  y: number,
  wide: number,
  rows: number,
  space: number,
  wood: string,
) =>
  [
    rect(x - 12, y - 12, wide + 24, rows * space + 24, mix(wood, '#000000', 0.06), 'rx="4"'),
    ...Array.from({ length: rows }, (_, row) => {
      // The last 8 of each row are the board itself, and the books stand on its upper edge. With y
      // = 52 and space = 106 the first opening runs from 52 to 150; the books are at most 72 high,
      // which leaves 26 of air above them.
      const board = y + (row + 1) * space - 8
      return (
        rect(x, y + row * space, wide, space - 8, mix(wood, '#3b2a1c', 0.5)) +
        books(random, x + 6, x + wide - 6, board, space - 34)
      )
    }),
  ].join('')

/**
 * `y` is the rim of the pot and not its foot, which lies half a size lower: a plant of 84 at 384
 * stands on 426. The leaves start at the rim and fan out from there; the pot is painted after them
 * to hide where they meet.
 */
const plant = (x: number, y: number, size: number, pot: string, green: string) =>
  [
    ...[-58, -32, -8, 16, 40, 62].map((turn) =>
      path(
        `M0 0C${size * 0.2} ${-size * 0.5} ${size * 0.14} ${-size} 0 ${-size * 1.15}C${-size * 0.14} ${-size} ${-size * 0.2} ${-size * 0.5} 0 0Z`,
        turn % 3 ? green : mix(green, white, 0.22),
        `transform="translate(${x} ${y}) rotate(${turn})"`,
      ),
    ),
    path(
      `M${x - size * 0.32} ${y - 4}H${x + size * 0.32}L${x + size * 0.24} ${y + size * 0.5}H${x - size * 0.24}Z`,
      pot,
    ),
  ].join('')

/**
 * `length` is that of the cord. The cone of light comes last and is nearly clear, so it brightens
 * whatever the scene has painted before the lamp, down to 300 below the cord's end.
 */
const lamp = (x: number, length: number, colour: string) =>
  line(`M${x} 0V${length}`, '#5a5048', 3) +
  path(
    `M${x - 44} ${length + 34}C${x - 40} ${length - 4} ${x + 40} ${length - 4} ${x + 44} ${length + 34}Z`,
    colour,
  ) +
  circle(x, length + 36, 11, '#fff3c9') +
  path(
    `M${x - 44} ${length + 36}L${x - 130} ${length + 300}H${x + 130}L${x + 44} ${length + 36}Z`,
    '#fff1c4',
    'opacity=".2"',
  )

/**
 * `x` is the left side of the cup and `y` its foot. The handle is painted first so that the body
 * covers its ends.
 */
const cup = (x: number, y: number, colour: string) =>
  [
    line(`M${x + 54} ${y - 44}c26 -4 26 30 -4 28`, colour, 7),
    path(
      `M${x} ${y - 56}H${x + 58}C${x + 58} ${y - 22} ${x + 50} ${y} ${x + 29} ${y}C${x + 8} ${y} ${x} ${y - 22} ${x} ${y - 56}Z`,
      colour,
    ),
    rect(x - 12, y - 2, 82, 7, mix(colour, '#000000', 0.1), 'rx="3.5"'),
    line(
      `M${x + 18} ${y - 72}c-8 -14 8 -20 0 -36M${x + 38} ${y - 72}c-8 -14 8 -20 0 -36`,
      white,
      4,
      'opacity=".75"',
    ),
  ].join('')

/**
 * `x` is the fold in the middle. The book is 244 wide before scaling, so a scale of 1.25 makes it
 * 305. The cover goes first and shows as a rim around the pages.
 */
const openBook = (x: number, y: number, scale: number) =>
  group(
    `transform="translate(${x} ${y}) scale(${scale})"`,
    path(
      'M-122 6C-80 -12 -30 -10 0 8C30 -10 80 -12 122 6V26C80 10 30 12 0 28C-30 12 -80 10 -122 26Z',
      '#a8543f',
    ),
    path('M-116 0C-78 -18 -30 -16 0 4V18C-30 2 -78 0 -116 14Z', '#fffaf0'),
    path('M116 0C78 -18 30 -16 0 4V18C30 2 78 0 116 14Z', '#f6ecd9'),
  )

/**
 * `x` is the middle and `y` the surface the pile stands on. Books go upwards in steps of 24, so
 * three of them on 410 have their tops at 386, 362 and 338.
 */
const pile = (random: Random, x: number, y: number, count: number) =>
  Array.from({ length: count }, (_, place) => {
    const wide = random.int(120, 160)
    const colour = random.pick(spines)
    const left = x - wide / 2 + random.int(-8, 8)
    const top = y - (place + 1) * 24
    return (
      rect(left, top, wide, 22, colour, 'rx="3"') +
      rect(left + wide - 10, top + 4, 10, 14, '#fbf3e2') +
      rect(left + 16, top, 6, 22, mix(colour, white, 0.4))
    )
  }).join('')

/**
 * The gaps between the lines widen towards the viewer, which makes the floor look flat. On a low
 * floor the last line falls below the picture and is not seen: 498 + 120 = 618.
 */
const floor = (y: number, wood: string) =>
  rect(0, y, width, height - y, mix(wood, '#fff0dc', 0.3)) +
  [30, 70, 120]
    .map((step) => line(`M0 ${y + step}H${width}`, mix(wood, '#fff0dc', 0.1), 2, 'opacity=".5"'))
    .join('')

/** What can be seen through a window: hills, water, the sun. */
const view = (
  random: Random,
  [top, bottom]: [string, string],
  x: number,
  y: number,
  wide: number,
  high: number,
  green: string,
) =>
  `<defs>${shade('view', top, bottom)}<clipPath id="pane">${rect(x, y, wide, high, '#000')}</clipPath></defs>` +
  group(
    'clip-path="url(#pane)"',
    rect(x, y, wide, high, 'url(#view)'),
    circle(x + wide * 0.72, y + high * 0.32, 30, '#fbd79a'),
    group(
      `transform="translate(${x} 0)"`,
      hills(random, wide, y + high * 0.5, high * 0.2, y + high, mix(green, bottom, 0.6)),
      hills(random, wide, y + high * 0.66, high * 0.16, y + high, mix(green, bottom, 0.3)),
      hills(random, wide, y + high * 0.84, high * 0.08, y + high, green),
    ),
  )

function readingWindow({ wall, wood, accent, sky, random }: Mood) {
  // The view is 16 smaller than the white frame on each side. Bars and curtains have to follow it,
  // or the landscape would be painted over them. Table, plant, pile, book and cup come last
  // because they stand in front of the wall.
  return draw(
    rect(0, 0, width, height, wall),
    rect(196, 62, 408, 330, white, 'rx="6"'),
    view(random, sky, 212, 78, 376, 298, mix(accent, '#5d8a63', 0.5)),
    rect(395, 78, 10, 298, white),
    rect(212, 214, 376, 8, white),
    path('M120 40C190 150 180 300 132 400H92V40Z', accent, 'opacity=".82"'),
    path('M680 40C610 150 620 300 668 400H708V40Z', accent, 'opacity=".82"'),
    line('M80 38H720', mix(wood, '#000000', 0.2), 9),
    rect(0, 420, width, 180, wood),
    rect(0, 420, width, 14, mix(wood, white, 0.25)),
    pile(random, 640, 424, random.int(2, 4)),
    plant(118, 384, 84, '#c9734f', '#5f8f66'),
    openBook(352, 486, 1.25),
    cup(520, 520, mix(accent, white, 0.72)),
  )
}

function shelfWall({ wall, wood, accent, random }: Mood) {
  // The shelf with its frame ends at 52 + 4 * 106 + 12 = 488, just above the floor at 498. The
  // armchair is laid from back to front: back, arms, seat, legs. The lamp follows it, so that its
  // light falls on the chair.
  return draw(
    rect(0, 0, width, height, wall),
    floor(498, wood),
    shelf(random, 62, 52, 470, 4, 106, wood),
    path('M604 470C596 380 612 332 672 332C732 332 748 380 740 470Z', accent),
    rect(588, 410, 34, 96, mix(accent, '#000000', 0.12), 'rx="16"'),
    rect(722, 410, 34, 96, mix(accent, '#000000', 0.12), 'rx="16"'),
    rect(608, 442, 128, 50, mix(accent, white, 0.18), 'rx="14"'),
    line('M612 506V534M732 506V534', mix(wood, '#000000', 0.35), 9),
    lamp(672, 96, '#e0b25a'),
    plant(560, 478, 60, '#f4efe6', '#5f8f66'),
  )
}

function lake({ sky, accent, random }: Mood) {
  // The water takes its colour from the upper sky and the accent, so it fits each mood.
  const water = mix(sky[0], accent, 0.34)
  // Petals at -50, 0 and 50 degrees leave no remainder by 50 and get the paler pink; those at -25
  // and 25 get the stronger one.
  const lotus = (x: number, y: number, size: number) =>
    group(
      `transform="translate(${x} ${y}) scale(${size})"`,
      ...[-50, -25, 0, 25, 50].map((turn) =>
        path(
          'M0 0C-12 -16 -9 -34 0 -44C9 -34 12 -16 0 0Z',
          turn % 50 ? '#f2a9b0' : '#f7c6c8',
          `transform="rotate(${turn})"`,
        ),
      ),
    )
  const roof = '#5a5148'
  // Both rows of hills reach down to 360 and the water begins at 350, so no gap opens at the
  // shore. The pavilion is built around 338, the middle of its base from 226 to 450, and its roof
  // is painted after the posts to cover their tops.
  return draw(
    `<defs>${shade('sky', sky[0], sky[1])}${shade('water', mix(water, white, 0.25), water)}</defs>`,
    rect(0, 0, width, height, 'url(#sky)'),
    circle(590, 130, 44, '#fbe0aa'),
    hills(random, width, 190, 90, 360, mix(accent, sky[1], 0.72)),
    hills(random, width, 262, 50, 360, mix(accent, sky[1], 0.5)),
    rect(0, 350, width, 250, 'url(#water)'),
    rect(226, 336, 224, 16, '#d8cbb4'),
    ...[246, 296, 370, 420].map((x) => rect(x, 262, 9, 76, '#a2503d')),
    line('M246 312H430', '#a2503d', 4),
    path(
      'M206 266C262 262 306 236 338 190C370 236 414 262 470 266L462 254C430 246 376 204 338 176C300 204 246 246 214 254Z',
      roof,
    ),
    path('M210 268C264 262 308 234 338 188C368 234 412 262 466 268Z', roof),
    circle(338, 174, 7, '#c9a24e'),
    ...Array.from({ length: 5 }, (_, wave) =>
      line(`M${random.int(240, 320)} ${372 + wave * 13}h${random.int(60, 130)}`, white, 3, 'opacity=".35"'),
    ),
    ...Array.from({ length: 11 }, () => {
      // The leaves start at 452, below the ripples, which end at 424, so the two do not mix.
      const [x, y] = [random.int(30, 770), random.int(452, 580)]
      return `<ellipse cx="${x}" cy="${y}" rx="${random.int(34, 58)}" ry="${random.int(9, 15)}" fill="${random.pick(['#5f9070', '#79a884', '#4d7d62'])}"/>`
    }),
    lotus(160, 486, 1.3),
    lotus(520, 530, 1.6),
    lotus(660, 470, 1),
    ...Array.from({ length: 9 }, (_, twig) => {
      const x = 560 + twig * 30
      // The bends lie at one third and two thirds of the twig's own length, so short and long
      // twigs swing alike. The dashes break the line up into leaves, and starting at -10 hides the
      // upper end.
      const end = random.int(150, 330)
      return line(
        `M${x} -10C${x + 16} ${end / 3} ${x - 16} ${(end * 2) / 3} ${x + 4} ${end}`,
        '#6f9b62',
        5,
        'stroke-dasharray="13 7" opacity=".85"',
      )
    }),
  )
}

function deskFromAbove({ wood, accent, random }: Mood) {
  const lines = (x: number) =>
    Array.from({ length: 11 }, (_, row) =>
      line(`M${x} ${-122 + row * 24}h${row === 10 ? 60 : 118}`, '#b9ab97', 3),
    ).join('')
  // Chance sets nothing but the tilt of the book here; the remaining differences between two desks
  // come from the mood. The pages and their lines share the book's group and therefore tilt with
  // it. Saucer, cup and coffee are circles around one centre, laid from the largest to the
  // smallest.
  return draw(
    rect(0, 0, width, height, mix(wood, '#fff0dc', 0.35)),
    ...[90, 210, 330, 450, 560].map((y) =>
      line(`M0 ${y}C260 ${y - 14} 520 ${y + 16} 800 ${y}`, wood, 3, 'opacity=".35"'),
    ),
    group(
      `transform="translate(360 306) rotate(${random.int(-12, -4)})"`,
      rect(-196, -166, 392, 332, accent, 'rx="8"'),
      path('M-186 -156C-120 -168 -50 -164 0 -150V158C-50 146 -120 142 -186 154Z', '#fffaf0'),
      path('M186 -156C120 -168 50 -164 0 -150V158C50 146 120 142 186 154Z', '#f8efdf'),
      lines(-156),
      lines(38),
      line('M0 -150V158', '#d9ccb6', 3),
      path('M60 -166h26v96l-13 -14 -13 14Z', '#c9573f'),
    ),
    circle(652, 170, 92, white, 'opacity=".9"'),
    circle(652, 170, 66, mix(accent, white, 0.75)),
    circle(652, 170, 54, '#7a4f35'),
    path('M652 146C676 132 690 160 652 192C614 160 628 132 652 146Z', '#d9b591', 'opacity=".9"'),
    line('M716 170h34', mix(accent, white, 0.75), 14),
    branch(690, 560, 170, -30, 46, ['#5f8f66', '#7da884', '#4d7d62'], -30),
    group(
      'transform="translate(560 452) rotate(-24)"',
      line(
        'M0 0a30 30 0 1 0 60 0a30 30 0 1 0 -60 0M88 0a30 30 0 1 0 60 0a30 30 0 1 0 -60 0M60 -6q14 -10 28 0',
        '#4a403a',
        6,
      ),
    ),
  )
}

function eveningLamp({ wood, accent, random }: Mood) {
  const night = mix(accent, '#1f2a44', 0.72)
  // The second circle cuts a crescent out of the moon and must have exactly the colour of the
  // window behind it. Hills are drawn from 0, so their group moves them to the window at 70, and
  // their width of 250 ends with it. The beam is painted before lamp and table: the table at 476
  // then covers its lower edge at 500.
  return draw(
    rect(0, 0, width, height, night),
    rect(70, 70, 250, 260, mix(night, '#000000', 0.25), 'rx="6"'),
    ...Array.from({ length: 14 }, () =>
      circle(random.int(84, 306), random.int(84, 240), random() * 1.6 + 1, '#fff6da'),
    ),
    circle(252, 134, 28, '#fbe7b4'),
    circle(240, 126, 26, mix(night, '#000000', 0.25)),
    group('transform="translate(70 0)"', hills(random, 250, 262, 40, 330, mix(night, '#000000', 0.45))),
    line('M195 70V330M70 200H320', mix(wood, night, 0.3), 8),
    rect(64, 64, 262, 272, 'none', `stroke="${mix(wood, night, 0.3)}" stroke-width="12" rx="6"`),
    path('M470 250L330 500H790L640 226Z', '#ffe7a8', 'opacity=".2"'),
    line('M560 472L640 330L556 232', '#e9e0cf', 9),
    path('M470 252L560 176L646 226Z', '#e0a94f'),
    rect(512, 464, 100, 14, '#e9e0cf', 'rx="7"'),
    rect(0, 476, width, 124, mix(wood, night, 0.25)),
    rect(0, 476, width, 10, mix(wood, white, 0.1)),
    openBook(420, 500, 1.1),
    pile(random, 160, 480, 4),
    cup(672, 482, mix(accent, white, 0.55)),
  )
}

function parkBench({ sky, accent, random }: Mood) {
  // One leaf colour is picked for the whole scene, so that the tree, the ground and the fallen
  // leaves belong to the same season.
  const leaf = random.pick(['#e0a13f', '#d9774a', '#7fa564', '#e5b95c'])
  // A crown is five overlapping circles, with offsets and radii given as parts of `size`. For a
  // size of 98 around 246, 158 the second lies at 246 - 78.4 = 167.6 and 158 + 34.3 = 192.3 with a
  // radius of 70.6. Lighter and darker circles alternate to give it depth.
  const crown = (x: number, y: number, size: number) =>
    [
      [0, 0, 1],
      [-0.8, 0.35, 0.72],
      [0.82, 0.3, 0.76],
      [-0.35, -0.55, 0.7],
      [0.42, -0.5, 0.66],
    ].map(([right, down, part], place) =>
      circle(
        x + right! * size,
        y + down! * size,
        part! * size,
        mix(leaf, place % 2 ? white : '#a3572f', 0.14),
      ),
    )
  // The crown covers the tops of trunk and boughs. The pile stands at 426, the height of the
  // lowest slat, so it must follow the slats to be seen on the seat.
  return draw(
    `<defs>${shade('sky', sky[0], sky[1])}</defs>`,
    rect(0, 0, width, height, 'url(#sky)'),
    hills(random, width, 270, 70, 460, mix(accent, sky[1], 0.66)),
    rect(0, 428, width, 172, mix(leaf, '#eedfae', 0.55)),
    path('M0 600C180 520 420 500 800 492V600Z', mix(leaf, '#f9efd2', 0.8)),
    path('M214 470C226 380 222 300 232 200H262C270 300 266 380 284 470Z', '#7a5a43'),
    line('M248 300L322 226M242 330L170 262', '#7a5a43', 13),
    ...crown(246, 158, 98),
    line('M420 402V500M650 402V500', '#4f463f', 9),
    ...[368, 392, 426].map((y) => rect(398, y, 276, 14, '#a9764c', 'rx="5"')),
    pile(random, 470, 426, 2),
    openBook(590, 414, 0.55),
    ...Array.from(
      { length: 26 },
      () =>
        `<ellipse cx="${random.int(20, 780)}" cy="${random.int(470, 590)}" rx="8" ry="4" fill="${mix(leaf, '#a3572f', random() * 0.5)}" transform="rotate(${random.int(-30, 30)} 400 500)"/>`,
    ),
    ...Array.from({ length: 6 }, () => circle(random.int(340, 700), random.int(120, 340), 5, leaf)),
  )
}

function trainWindow({ sky, accent, wood, random }: Mood) {
  // The landscape is clipped to the rounded glass, which lets hills, field and furrows run past
  // its edges. The furrows are 90 apart at the near end and 70 at the far end, so they draw
  // together with distance. Table, book and cup lie outside the clipped group, in front of the
  // window.
  return draw(
    rect(0, 0, width, height, mix(accent, white, 0.78)),
    rect(92, 56, 616, 330, white, 'rx="46"'),
    `<defs>${shade('sky', sky[0], sky[1])}<clipPath id="glass">${rect(108, 72, 584, 298, '#000', 'rx="34"')}</clipPath></defs>`,
    group(
      'clip-path="url(#glass)"',
      rect(108, 72, 584, 298, 'url(#sky)'),
      circle(560, 150, 36, '#fbd79a'),
      hills(random, width, 200, 70, 380, mix(accent, sky[1], 0.66)),
      hills(random, width, 262, 44, 380, mix(accent, '#8fae76', 0.55)),
      rect(100, 320, 600, 60, '#e3c877'),
      ...Array.from({ length: 9 }, (_, row) =>
        line(`M${60 + row * 90} 372L${130 + row * 70} 322`, '#c9a958', 4),
      ),
      ...[150, 330, 610].map(
        (x) => line(`M${x} 320V268`, '#6b5a48', 5) + circle(x, 254, 24, mix(accent, '#5d8a63', 0.6)),
      ),
    ),
    rect(0, 440, width, 160, mix(wood, '#fff0dc', 0.35)),
    rect(0, 440, width, 12, white, 'opacity=".6"'),
    openBook(330, 498, 1.25),
    cup(560, 520, accent),
    group(
      'transform="translate(150 470)"',
      path('M0 0h70v26h-70Z', '#f6f1e6'),
      line('M10 9h36M10 17h24', '#a89b88', 3),
    ),
  )
}

function catOnSill({ wall, wood, accent, sky, random }: Mood) {
  // The fur is picked before the view and the shelf are drawn, so a change to this list of colours
  // leaves the number of random calls before them the same.
  const fur = random.pick(['#d99a5b', '#4b4a52', '#e9e2d6', '#9a8f86'])
  const dark = mix(fur, '#3a2a20', 0.35)
  return draw(
    rect(0, 0, width, height, wall),
    rect(250, 40, 500, 372, white, 'rx="6"'),
    view(random, sky, 266, 56, 468, 340, mix(accent, '#5d8a63', 0.5)),
    rect(495, 56, 10, 340, white),
    rect(210, 408, 590, 26, mix(wood, white, 0.2), 'rx="4"'),
    rect(0, 470, width, 130, wood),
    shelf(random, 24, 60, 160, 3, 112, wood),
    path('M430 410C410 330 452 286 512 286C590 286 640 340 632 410Z', fur),
    line('M624 396C690 404 712 366 688 330', fur, 24),
    path(
      'M404 296L400 236 432 256H470L502 236 498 296C494 326 476 338 451 338C426 338 408 326 404 296Z',
      fur,
    ),
    line('M424 292q9 8 18 0M460 292q9 8 18 0', dark, 4),
    path('M446 304h10l-5 6Z', '#d9776a'),
    line('M520 296q10 10 4 24M556 300q12 12 5 28M590 320q10 12 3 26', dark, 5, 'opacity=".45"'),
    pile(random, 324, 410, 3),
    plant(720, 374, 56, '#c9734f', '#5f8f66'),
    openBook(300, 530, 1.2),
    cup(520, 560, mix(accent, white, 0.7)),
  )
}

/**
 * The position in this list is part of what an id means: a scene inserted or moved gives existing
 * ids another picture, and a new length also changes their moods.
 */
const scenes = [readingWindow, lake, deskFromAbove, eveningLamp, shelfWall, parkBench, catOnSill, trainWindow]

/** `scene-7`: a calm picture for notes, clock-ins and backgrounds. */
export function scene(id: string) {
  // An id without a readable number counts as 0. Numbers have to be whole, since they are used as
  // an index.
  const place = Number(id.split('-')[1]) || 0
  // One more step of mood after each round of eight scenes: `scene-0` is the reading window in
  // mood 0, `scene-8` the same window in mood (8 + 1) % 5 = 4. A scene goes through all five moods
  // this way, and the pairs repeat after 40.
  const mood = moods[(place + Math.floor(place / scenes.length)) % moods.length]!
  return scenes[place % scenes.length]!({ ...mood, random: randomOf(id) })
}

function storefront({ wood, accent, sky, random }: Mood, pavilion: BookWarehouse) {
  const { warehouse } = pavilion
  const wall = mix(accent, '#f6efe2', 0.8)
  // The sign is 448 wide and a name may fill 380 of it: up to eight signs stay at 44, ten come
  // down to 38.
  const size = Math.min(44, 380 / warehouse.length)
  const stripes = isForChildren(pavilion) ? ['#e8804f', '#fff6e6'] : [accent, '#fff9ee']
  // The baseline lies 0.36 of the size below 140, the middle of the sign, so the name looks
  // centred at each size. The bar between the panes is painted after the books to stand in front
  // of them. Ten stripes of 53 span 136 to 666 and alternate by odd and even.
  return draw(
    `<defs>${shade('sky', sky[0], sky[1])}</defs>`,
    rect(0, 0, width, height, 'url(#sky)'),
    hills(random, width, 190, 80, 480, mix(accent, sky[1], 0.75)),
    rect(110, 70, 580, 430, wall),
    rect(94, 56, 612, 22, mix(accent, '#3a3a3a', 0.35), 'rx="4"'),
    rect(176, 104, 448, 72, mix(wood, '#3a2a20', 0.45), 'rx="8"'),
    text(
      400,
      140 + size * 0.36,
      size,
      '#fdf1d6',
      warehouse,
      `text-anchor="middle" font-weight="600" ${serif}`,
    ),
    rect(146, 246, 330, 206, mix(wood, '#3a2a20', 0.3), 'rx="4"'),
    rect(156, 256, 310, 186, '#ffe9bd'),
    ...[0, 1].map(
      (row) => rect(156, 340 + row * 92, 310, 8, wood) + books(random, 168, 456, 340 + row * 92, 62),
    ),
    rect(306, 256, 8, 186, mix(wood, '#3a2a20', 0.3)),
    rect(520, 246, 122, 254, mix(wood, '#3a2a20', 0.3), 'rx="4"'),
    rect(532, 260, 98, 150, '#ffe9bd', 'rx="2"'),
    circle(618, 434, 6, '#e9cf8e'),
    rect(556, 300, 50, 32, '#fffaf0', 'rx="4"'),
    text(581, 322, 17, '#8a5a2b', '营业', `text-anchor="middle" ${sans}`),
    ...Array.from({ length: 10 }, (_, stripe) =>
      path(`M${136 + stripe * 53} 196h53v38a26.500 18 0 0 1 -53 0Z`, stripes[stripe % 2]!),
    ),
    rect(0, 500, width, 100, '#d9d2c6'),
    rect(0, 500, width, 8, '#c3baab'),
    plant(116, 476, 66, '#c9734f', '#5f8f66'),
    plant(672, 476, 66, '#c9734f', '#5f8f66'),
    rect(30, 300, 16, 210, '#7a5a43'),
    ...[
      [38, 250, 66],
      [-6, 300, 50],
      [84, 296, 48],
    ].map(([x, y, crown]) => circle(x!, y!, crown!, mix('#6f9b62', white, x! > 40 ? 0.15 : 0))),
  )
}

function childrensCorner({ wall, wood, random }: Mood) {
  const bright = ['#e8804f', '#f2bf57', '#6aa595', '#6f8fc4', '#d97f93']
  const beanBag = (x: number, y: number, colour: string) =>
    path(
      `M${x - 74} ${y}C${x - 92} ${y - 60} ${x - 40} ${y - 104} ${x} ${y - 104}C${x + 40} ${y - 104} ${x + 92} ${y - 60} ${x + 74} ${y}Z`,
      colour,
    ) + line(`M${x - 40} ${y - 62}q40 22 80 0`, mix(colour, '#000000', 0.15), 4)
  // The rug comes before the bean bags and the book that lie on it. Each box carries a row of
  // books only 56 wide, too narrow for a pile or a leaning book, so they stand upright.
  return draw(
    rect(0, 0, width, height, mix(wall, '#fff4d9', 0.5)),
    line('M-10 36Q200 120 400 70T810 40', '#a08f7a', 3),
    ...Array.from({ length: 12 }, (_, flag) => {
      const x = 20 + flag * 66
      // The height follows the hanging string by a sine wave instead of reading it from the curve.
      // From the ninth flag on 6 more are taken off each time, as the string climbs to its right
      // end; a new curve needs new numbers here.
      const y = 78 + Math.sin(flag / 1.9) * 14 - (flag > 7 ? (flag - 7) * 6 : 0)
      return path(`M${x} ${short(y - 12)}h44l-22 48Z`, bright[flag % bright.length]!)
    }),
    floor(448, wood),
    shelf(random, 70, 178, 300, 2, 118, '#d9b384'),
    ...[430, 508, 586, 664].map(
      (x, place) =>
        rect(x, 330, 70, 100, bright[place]!, 'rx="8"') +
        rect(x + 9, 344, 52, 30, '#fffaf0', 'rx="4"') +
        books(random, x + 8, x + 64, 326, 54),
    ),
    `<ellipse cx="420" cy="530" rx="330" ry="54" fill="#fbe6c4"/><ellipse cx="420" cy="530" rx="250" ry="38" fill="#f6d49a"/>`,
    beanBag(250, 534, bright[2]!),
    beanBag(590, 540, bright[0]!),
    openBook(420, 520, 0.8),
  )
}

function smartCabinet({ wall, wood, accent, random }: Mood) {
  const frame = mix(accent, '#27323f', 0.45)
  // The compartments are painted in layers: light, books, a thin white sheen as glass, the frame,
  // the lamp. The squares on the screen are set by chance on a grid of seven by seven; they only
  // look like a code and carry nothing.
  return draw(
    rect(0, 0, width, height, wall),
    floor(510, wood),
    rect(70, 56, 660, 470, frame, 'rx="12"'),
    ...[0, 1, 2, 3].flatMap((column) =>
      [0, 1, 2, 3].map((row) => {
        // The last two columns move right by 142 to make room for the screen: columns start at 90,
        // 212, 476 and 598, and the screen stands between 342 and 464. Rows are 108 apart for
        // doors 98 high.
        const [x, y] = [90 + column * 122 + (column > 1 ? 142 : 0), 78 + row * 108]
        return (
          rect(x, y, 112, 98, '#fff3d6', 'rx="4"') +
          books(random, x + 10, x + 102, y + 90, 66) +
          rect(x, y, 112, 98, white, 'rx="4" opacity=".16"') +
          rect(x, y, 112, 98, 'none', `rx="4" stroke="${mix(frame, white, 0.5)}" stroke-width="3"`) +
          circle(x + 100, y + 50, 4, random.chance(0.8) ? '#4fc28a' : '#e8804f')
        )
      }),
    ),
    rect(342, 90, 122, 172, '#eaf2ff', 'rx="10"'),
    ...Array.from({ length: 49 }, (_, dot) =>
      random.chance(0.5) ? rect(365 + (dot % 7) * 11, 112 + Math.floor(dot / 7) * 11, 10, 10, '#1f2c44') : '',
    ),
    text(403, 226, 19, '#1f2c44', '扫码取书', `text-anchor="middle" font-weight="600" ${sans}`),
    rect(342, 282, 122, 216, mix(frame, '#000000', 0.15), 'rx="10"'),
    text(403, 396, 22, white, 'Pagora', `text-anchor="middle" font-weight="600" opacity=".8" ${sans}`),
  )
}

function returnBasket({ wall, wood, accent, random }: Mood) {
  // The books are painted before the basket, which hides their lower halves, and the rim comes
  // last to cover the edge. Tops are staggered by 0, 14 and 28. Each woven band is 7 shorter at
  // both ends than the one above, following the sloping sides.
  return draw(
    rect(0, 0, width, height, wall),
    floor(440, wood),
    rect(290, 60, 220, 96, accent, 'rx="10"'),
    text(400, 124, 46, '#fffaf0', '还书处', `text-anchor="middle" font-weight="600" ${sans}`),
    ...[250, 300, 350, 402, 452, 500].map((x, place) =>
      group(
        `transform="rotate(${random.int(-9, 9)} ${x + 20} 360)"`,
        rect(x, 210 + (place % 3) * 14, 44, 200, random.pick(spines), 'rx="3"'),
      ),
    ),
    path('M210 330H590L552 540H248Z', '#c99a63'),
    ...[364, 404, 444, 484, 522].map((y, row) =>
      line(`M${218 + row * 7} ${y}H${582 - row * 7}`, '#a97c4a', 8, 'stroke-dasharray="26 10"'),
    ),
    rect(198, 316, 404, 26, '#b58750', 'rx="13"'),
    plant(690, 420, 90, '#f4efe6', '#5f8f66'),
  )
}

/** `pavilion-001-2`: the house from the street, the shelves, a corner of its own, the basket for returned books. */
export function pavilionPhoto(pavilion: BookWarehouse, photo: string) {
  // The code must read as a number: 001 becomes 1.
  const code = Number(pavilion.warehouseCode)
  // The mood depends on the code alone, so the pictures of one pavilion share their colours, while
  // the generator also takes the photo's name and gives each its own details.
  const mood: Mood = { ...moods[code % moods.length]!, random: randomOf(`${code}-${photo}`) }
  if (photo === 'return') return returnBasket(mood)
  if (photo === '1') return storefront(mood, pavilion)
  if (photo === '2') return shelfWall(mood)
  // Whatever is not `return`, `1` or `2` shows the special corner. Cabinets are asked about before
  // children, so a pavilion with both shows its cabinets. Without either, an even code gets the
  // reading window and an odd one the cat.
  if (hasCabinets(pavilion)) return smartCabinet(mood)
  return isForChildren(pavilion) ? childrensCorner(mood) : [readingWindow, catOnSill][code % 2]!(mood)
}
