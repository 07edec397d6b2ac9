/*
 * Draws a square portrait as SVG from nothing but an id. A number taken from the id chooses
 * ground, clothes, haircut, glasses and whether a cat appears instead, while skin and hair colour
 * come from a generator made from the same id. The shapes share one canvas of 160 by 160 and are
 * stacked from back to front.
 */
import { randomOf } from '../framework/random'
import { circle, group, line, mix, path, rect, svg } from './svg'

/**
 * The lengths of these lists enter the remainders below, so adding or removing a colour changes
 * the portraits of existing ids.
 */
const grounds = ['#dce8f7', '#f8e1d4', '#dcebdd', '#f7e8c6', '#e6def2', '#d6ebe9', '#f4dbe0', '#e3e6ec']
const skins = ['#f6d3b8', '#f2c7a5', '#ebb891', '#f8dcc6']
const hairs = ['#2f2a2a', '#4a3428', '#6b4630', '#23262f', '#3a2c26', '#55392b', '#8f8a86']
const clothes = ['#3d6ea8', '#c46a4a', '#4f8a6d', '#d2a23f', '#7a62a8', '#38797d', '#b3566b', '#56606f']

/** Behind the head, and over it. */
const cuts: ((hair: string) => [back: string, front: string])[] = [
  (hair) => [
    '',
    path(
      'M46 76C42 40 62 24 82 24C106 24 118 42 114 76C110 62 104 54 96 50C82 58 62 58 54 54C49 60 47 68 46 76Z',
      hair,
    ),
  ],
  (hair) => [
    path('M42 120C36 60 46 22 80 22C114 22 124 60 118 120C104 126 56 126 42 120Z', hair),
    path('M48 74C46 44 62 30 80 30C100 30 114 44 112 74C106 66 96 56 84 44C76 58 60 64 48 74Z', hair),
  ],
  (hair) => [
    circle(80, 22, 15, hair),
    path('M46 74C44 42 62 26 80 26C100 26 116 42 114 74C108 58 98 50 80 48C62 50 52 58 46 74Z', hair),
  ],
  (hair) => [
    path(
      'M40 104C36 56 48 24 80 24C112 24 124 56 120 104C112 108 108 104 108 96V70H52V96C52 104 48 108 40 104Z',
      hair,
    ),
    path('M48 72C48 42 62 30 80 30C98 30 112 42 112 72C104 62 92 60 80 60C68 60 56 62 48 72Z', hair),
  ],
  (hair) => [
    '',
    path(
      'M45 70C38 50 50 34 58 34C58 24 74 20 82 26C92 18 108 26 108 36C120 42 120 58 115 70C112 60 108 56 100 54C92 58 86 52 80 54C70 58 62 52 56 56C50 58 47 64 45 70Z',
      hair,
    ),
  ],
  (hair) => [
    circle(42, 78, 13, hair) + circle(118, 78, 13, hair),
    path('M47 76C44 42 62 27 80 27C98 27 116 42 113 76C110 60 98 52 80 40C62 52 50 60 47 76Z', hair),
  ],
]

/**
 * The glasses are two rings of radius 9 around (65, 82) and (95, 82), the centres of the eyes,
 * joined by a bridge; moving the eyes means moving these too.
 */
const faces = [
  '',
  line(
    'M56 82a9 9 0 1 0 18 0a9 9 0 1 0 -18 0M86 82a9 9 0 1 0 18 0a9 9 0 1 0 -18 0M74 80q6 -3 12 0',
    '#3b3a40',
    2.4,
  ),
]

/** A quiet face, or for some a cat; the app cuts it round. */
export function avatar(id: string) {
  const random = randomOf(`${id}.`)
  // An id ending in "-12" gives 12. Without a number after the first hyphen, or with 0, the
  // generator supplies one, and that draw comes before those for skin and hair.
  const place = Number(id.split('-')[1]) || random.int(0, 99)
  const ground = grounds[place % grounds.length]!
  // The factors 3 here and 5 for the haircut share no divisor with the list lengths 8 and 6, so
  // consecutive places run through every entry. Place 7 gets ground 7, clothes 22 % 8 = 6 and cut
  // 35 % 6 = 5, and wears glasses since 7 % 4 = 3.
  const cloth = clothes[(place * 3 + 1) % clothes.length]!
  // One place in nine is a cat: 6, 15, 24 and so on.
  if (place % 9 === 6) return cat(ground, cloth)
  const skin = random.pick(skins)
  const hair = random.pick(hairs)
  const [back, front] = cuts[(place * 5) % cuts.length]!(hair)
  // Later shapes cover earlier ones: the back hair lies behind body and head, and the front hair
  // comes last so that it falls over the forehead and the glasses.
  return svg(
    160,
    160,
    rect(0, 0, 160, 160, ground),
    circle(128, 34, 46, '#ffffff', 'opacity=".35"'),
    back,
    path('M18 160C20 128 44 116 80 116C116 116 140 128 142 160Z', cloth),
    path('M68 100H92V120C88 130 72 130 68 120Z', mix(skin, '#a0603c', 0.18)),
    path('M62 118C66 134 94 134 98 118L104 120C98 144 62 144 56 120Z', mix(cloth, '#ffffff', 0.35)),
    path('M49 74C49 46 62 34 80 34C98 34 111 46 111 74C111 98 98 112 80 112C62 112 49 98 49 74Z', skin),
    circle(65, 82, 3.4, '#33302f'),
    circle(95, 82, 3.4, '#33302f'),
    circle(58, 92, 6, '#ee8f78', 'opacity=".35"'),
    circle(102, 92, 6, '#ee8f78', 'opacity=".35"'),
    line('M72 96q8 7 16 0', '#a3523f', 2.6),
    place % 4 === 3 ? faces[1]! : '',
    front,
  )
}

function cat(ground: string, coat: string) {
  // Fur and stripes mix the same coat colour with the same cream in different shares, 0.55 and
  // 0.15, so the stripes stay visible on any coat.
  const fur = mix(coat, '#fff4e4', 0.55)
  // The head's outline includes the ears, so their pink insides, the stripes and the face must
  // come after it.
  return svg(
    160,
    160,
    rect(0, 0, 160, 160, ground),
    path('M26 160C28 126 52 116 80 116C108 116 132 126 134 160Z', fur),
    path(
      'M33 92C33 80 36 70 40 62L37 34 62 50Q80 45 98 50L123 34 120 62C124 70 127 80 127 92C125 114 104 124 80 124C56 124 35 114 33 92Z',
      fur,
    ),
    path('M46 48L47 66 60 55ZM114 48L113 66 100 55Z', '#f0a79a'),
    group('', line('M72 50V62M80 48V64M88 50V62', mix(coat, '#fff4e4', 0.15), 4)),
    line('M58 84q6 -7 12 0M90 84q6 -7 12 0', '#3b3432', 3.4),
    path('M76 94H84L80 99Z', '#c9685c'),
    line('M80 99q-4 7 -10 4M80 99q4 7 10 4', '#3b3432', 2.4),
    line('M50 94H36M51 100L38 104M110 94H124M109 100L122 104', '#3b3432', 1.6, 'opacity=".6"'),
  )
}
