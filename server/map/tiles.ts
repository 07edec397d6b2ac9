// Map tiles of an invented town that goes on for ever. All is laid out in world units (pixels at zoom 16) and
// depends on nothing else, so neighbouring tiles and zoom levels fit together.
import { randomOf } from '../framework/random'
import { bytes, get, httpStatus } from '../framework/routes'
import { line, path, rect, sans, short, svg, text } from '../pictures/svg'
import type { Place } from '../records/places'
import type { Region } from '../records/regions'

const size = 256
const worldZoom = 16
const tones = { land: '#F1F3F6', park: '#DCEFDC', water: '#CBE2F8', name: '#8A929E' }

/** From lanes to motorways: the distance between two in world units, and their width at zoom 16. */
const roads = [
  { apart: 130, width: 3.5, fill: '#FFFFFF', edge: '#E9ECF1' },
  { apart: 520, width: 8, fill: '#FFFFFF', edge: '#DFE4EB' },
  { apart: 2080, width: 12, fill: '#FFF6DE', edge: '#EFE2BE' },
  { apart: 16640, width: 16, fill: '#FFEBC4', edge: '#EBD5A4' },
]
const riversApart = 5200

type Point = [x: number, y: number]

const range = (from: number, to: number) => Array.from({ length: to - from + 1 }, (_, at) => from + at)

/** Bends the plan's straight lines, by at most `mostBent`. */
const bent = ([x, y]: Point): Point => [
  x + 110 * Math.sin(y / 830 + x / 2900) + 18 * Math.sin(y / 210),
  y + 90 * Math.sin(x / 970 - y / 2300) + 14 * Math.sin(x / 260),
]
const mostBent = 130

function worldPoint({ latitude, longitude }: Place): Point {
  const world = size * 2 ** worldZoom
  const north = Math.asinh(Math.tan((latitude * Math.PI) / 180))
  return [world * (longitude / 360 + 0.5), world * (0.5 - north / (2 * Math.PI))]
}

function tile(zoom: number, column: number, row: number, regions: Region[]) {
  const scale = 2 ** (zoom - worldZoom)
  const span = size / scale
  const [left, top] = [column * span, row * span]
  const onTile = ([x, y]: Point): Point => [(x - left) * scale, (y - top) * scale]
  const through = (points: Point[]) =>
    `M${points.map((point) => onTile(bent(point)).map(short).join(' ')).join('L')}`
  /** The numbers of the grid's lines that can reach into the tile. */
  const near = (start: number, apart: number, reach = mostBent) =>
    range(Math.floor((start - reach) / apart), Math.ceil((start + span + reach) / apart))
  const isSeen = (apart: number) => apart * scale >= 24
  const step = 16 / scale

  function greens(apart: number, share: number) {
    if (!isSeen(apart)) return []
    const cells = near(left, apart).flatMap((x) => near(top, apart).map((y) => [x, y] as const))
    return cells.map(([x, y]) => {
      const random = randomOf(`${apart} ${x} ${y}`)
      if (!random.chance(share)) return ''
      const fill = random.chance(0.8) ? tones.park : tones.water
      const outline = range(0, 31).map((at): Point => {
        const [across, down] = [Math.cos((at * Math.PI) / 16), Math.sin((at * Math.PI) / 16)]
        const squared = (value: number) => 0.43 * Math.sign(value) * Math.abs(value) ** 0.35
        return [(x + 0.5 + squared(across)) * apart, (y + 0.5 + squared(down)) * apart]
      })
      return path(`${through(outline)}Z`, fill)
    })
  }

  function rivers() {
    const course = (at: number, x: number) =>
      at * riversApart + 620 * Math.sin(x / 1150 + at) + 130 * Math.sin(x / 330 + at * 2)
    if (!isSeen(riversApart)) return []
    return near(top, riversApart, 900).map((at) =>
      line(
        through(near(left, step).map((x) => [x * step, course(at, x * step)])),
        tones.water,
        Math.max(2, 46 * scale),
      ),
    )
  }

  /** Whole roads, but of the lanes only some stretches, so that blocks differ in size. */
  function network(apart: number, isLane: boolean) {
    const [columns, rows] = [near(left, apart), near(top, apart)]
    const pieces = Math.ceil(apart / step)
    const stretch = (x: number, y: number, across: 0 | 1) =>
      isLane && randomOf(`lane ${x} ${y} ${across}`).chance(0.36)
        ? ''
        : through(
            range(0, pieces)
              .map((at): Point => [
                (x + (across * at) / pieces) * apart,
                (y + ((1 - across) * at) / pieces) * apart,
              ])
              .filter(
                ([x, y]) => Math.max(Math.abs(x - left), Math.abs(y - top)) < span + 4 * (mostBent + step),
              ),
          ).replace(/^M$/, '')
    return columns.flatMap((x) => rows.map((y) => stretch(x, y, 0) + stretch(x, y, 1))).join('')
  }

  const streets = roads.flatMap(({ apart, width, fill, edge }, rank) => {
    if (!isSeen(apart)) return []
    const plan = network(apart, rank === 0)
    const wide = short(Math.max(1, width * scale ** 0.6))
    return [line(plan, edge, wide + 1.4), line(plan, fill, wide)]
  })

  const names = regions
    .filter(({ cityLevel }) => cityLevel === (zoom < 10 ? 2 : 3))
    .map((region) => {
      const [x, y] = onTile(worldPoint(region))
      const reaches = Math.max(Math.abs(x - size / 2), Math.abs(y - size / 2)) < size
      return reaches ? text(x, y, 13, tones.name, region.name, `text-anchor="middle" ${sans}`) : ''
    })

  const ground = rect(0, 0, size, size, tones.land)
  const [lanes, larger] = isSeen(roads[0]!.apart) ? [streets.slice(0, 2), streets.slice(2)] : [[], streets]
  return svg(
    size,
    size,
    ground,
    ...greens(130, 0.05),
    ...lanes,
    ...greens(520, 0.09),
    ...rivers(),
    ...larger,
    ...names,
  )
}

get('/desk/tiles/*', ({ db, path: asked }) => {
  const [, zoom, column, row] = /\/(1?\d)\/(\d{1,6})\/(\d{1,6})$/.exec(asked) ?? []
  if (!zoom) return httpStatus(404, { status: 404, message: 'no such tile' })
  return bytes(tile(Number(zoom), Number(column), Number(row), db.regions), 'image/svg+xml', { keep: true })
})
