import {
  _orderStatusq,
  _statusList,
  _statusListCard,
  _statusListFind,
  _statusListGroup,
  _statusListNew,
  _statusListSecond,
  type Code,
} from './orderStates'

/** 1 cancelled or ended, 2 waiting for the user, 3 under way, 4 finished, 5 partly failed. */
type Picture = '1' | '2' | '3' | '4' | '5'

interface OrderKind {
  names: readonly string[]
  /** The status that the first name belongs to. */
  first: 0 | 1
  /** Badge by status; whatever is not listed is under way. */
  pictures: Record<number, Picture>
  /** The status in which the reader has the books and nothing is pending; shown in green. */
  settled?: number
  /** Names that depend on how the books change hands: status, then `collectType`. */
  collectNames?: Record<number, Record<number, string>>
}

const loan = {
  names: _statusList,
  first: 1,
  pictures: { 1: '2', 10: '2', 11: '1', 12: '2', 13: '4', 17: '2', 18: '2' },
  settled: 4,
  collectNames: { 14: { 1: '待自取' } },
} satisfies OrderKind

const orderKinds = {
  loan,
  /** Loans in the list of recent orders of every kind. */
  recent: { ...loan, pictures: { ...loan.pictures, 27: '5' } },
  newBook: { names: _statusListNew, first: 1, pictures: { 1: '2', 5: '4', 6: '1' } },
  groupBuy: { names: _statusListGroup, first: 1, pictures: { 1: '2', 5: '4', 6: '1' } },
  secondHand: { names: _statusListSecond, first: 1, pictures: { 1: '2', 7: '4', 9: '1', 10: '2' } },
  readingCard: { names: _statusListCard, first: 1, pictures: { 1: '2', 6: '4', 7: '1' } },
  inStore: { names: _statusListFind, first: 1, pictures: { 2: '4' }, settled: 1 },
  share: {
    names: _orderStatusq,
    first: 0,
    pictures: { 0: '2', 10: '1', 11: '1', 12: '4' },
    settled: 9,
    collectNames: { 2: { 1: '待送书', 2: '待取书' } },
  },
} satisfies Record<string, OrderKind>

export type OrderKindName = keyof typeof orderKinds

const kindOf = (name: OrderKindName): OrderKind => orderKinds[name]

// Number('') and Number(null) are 0, which is a valid status.
const numberOf = (code: Code) => (code === null || code === '' ? NaN : Number(code))

/** The name of an order's state as its pages show it; empty for a state without a name. */
export function statusName(kind: OrderKindName, status: Code, collectType?: Code) {
  const { names, first, collectNames } = kindOf(kind)
  const code = numberOf(status)
  return collectNames?.[code]?.[numberOf(collectType)] ?? names[code - first] ?? ''
}

const pictureOf = (kind: OrderKindName) => (status: Code) => kindOf(kind).pictures[numberOf(status)] ?? '3'

export const _borrowBgg = pictureOf('loan')
export const _borrowBggmy = pictureOf('recent')
export const _borrowBggNew = pictureOf('newBook')
export const _borrowBggGroup = pictureOf('groupBuy')
export const _borrowBggSecond = pictureOf('secondHand')
export const _borrowBggg = pictureOf('readingCard')
export const _borrowBgFind = pictureOf('inStore')
export const _orderBg = pictureOf('share')

const tones: Record<string, string> = {
  1: 'badge text-faint bg-mute',
  2: 'badge-price',
  3: 'badge-brand',
  4: 'badge-soft',
  5: 'badge-danger',
}

/** Badge classes for a `Picture` code, for pages that have their own status names. */
export const statusTone = (picture: Code) => tones[picture ?? ''] ?? 'badge-brand'

/** The classes of the badge beside an order's state. */
export const orderTone = (kind: OrderKindName, status: Code) =>
  kindOf(kind).settled === numberOf(status) ? 'badge-success' : statusTone(pictureOf(kind)(status))
