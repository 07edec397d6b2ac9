/** The bounds of a chip; without `max` it is open. */
interface Preset {
  value: string
  name: string
  min: number
  max?: number
}

export const payChoices = [
  { value: 'points', name: '积分兑换' },
  { value: 'cash', name: '支付购买' },
] as const

export const pricePresets: Preset[] = [
  { value: 'r1', name: '0-100元', min: 0, max: 100 },
  { value: 'r2', name: '100-500元', min: 100, max: 500 },
  { value: 'r3', name: '500元以上', min: 500 },
]

export const pointsPresets: Preset[] = [
  { value: 'p1', name: '0-1000积分', min: 0, max: 1000 },
  { value: 'p2', name: '1000-5000积分', min: 1000, max: 5000 },
  { value: 'p3', name: '5000积分以上', min: 5000 },
]

/** Either a chip or the two fields as typed. */
interface RangeChoice {
  preset?: string
  min: string
  max: string
}

export interface MallFilter {
  pay?: 'points' | 'cash'
  price: RangeChoice
  points: RangeChoice
}

export const noFilter = (): MallFilter => ({ price: { min: '', max: '' }, points: { min: '', max: '' } })

function resolveRange({ preset, ...typed }: RangeChoice, presets: Preset[], read: (text: string) => number) {
  const [min, max] = [typed.min, typed.max]
    .map(read)
    .map((bound) => (Number.isFinite(bound) ? bound : undefined))
  const range =
    (min ?? max) === undefined ? presets.find(({ value }) => value === preset) : { min: min ?? 0, max }
  return [range && range.min >= 0 ? range.min : undefined, range?.max]
}

/** The filter's query fields; those without a value are undefined and not sent. */
export function filterFields({ pay, price, points }: MallFilter) {
  const [minCashPrice, maxCashPrice] = resolveRange(price, pricePresets, parseFloat)
  const [minPointsRequired, maxPointsRequired] = resolveRange(points, pointsPresets, (text) =>
    parseInt(text, 10),
  )
  const isPointsExchange = pay && { points: 1, cash: 2 }[pay]
  return { isPointsExchange, minCashPrice, maxCashPrice, minPointsRequired, maxPointsRequired }
}

type SortKey = 'sale' | 'price'
export type SortType = '' | `${SortKey}_${'asc' | 'desc'}`

/** Taps on a key go through ascending, descending and unsorted. */
export function nextSort(sortType: SortType, key: SortKey): SortType {
  if (sortType === `${key}_asc`) return `${key}_desc`
  return sortType === `${key}_desc` ? '' : `${key}_asc`
}
