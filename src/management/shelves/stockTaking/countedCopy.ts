import { displayCode } from '@/foundation/format/latticeCode'
import { fixed, mul, type Amount } from '@/foundation/money'
import { shortBookNo } from '@/foundation/records/bookItem'
import { gradeName } from '@/foundation/records/fineness'
import type { Sparse } from '@/foundation/records/sparse'
import type { Code } from '@/foundation/status/orderStates'
import type { FinenessDiscount } from '@/foundation/store'
import { hasLattice } from '../../common/bookShelf'

const texts = [
  'id',
  'categoryName',
  'categoryId',
  'author',
  'smallImgId',
  'spineImgId',
  'latticeId',
  'shelfId',
] as const
const codes = ['secondHandFineness', 'secondHandBookType', 'shareBookFreeType'] as const
const amounts = ['rent', 'discount', 'defaultDiscount', 'secondPrice'] as const

type CopyFields = Sparse<
  Record<(typeof texts)[number], string> &
    Record<(typeof codes)[number], Code> &
    Record<(typeof amounts)[number], Amount>
>

export type CopyRow = CopyFields & { status?: Code }

/** The copy being counted, with its short number and its lattice as they are shown. */
export type BookParams = CopyFields & Sparse<{ fromId: string; fromLatticeId: string }>

/** Without a row: a code that matches no copy of the pavilion. */
export const bookParamsOf = (row: CopyRow = {}): BookParams => ({
  ...Object.fromEntries(texts.map((name) => [name, row[name] ?? ''])),
  ...Object.fromEntries([...codes, ...amounts].map((name) => [name, row[name]])),
  fromId: shortBookNo(row.id),
  fromLatticeId: hasLattice(row.latticeId) ? displayCode(row.latticeId) : '',
})

type Verdict = 'abnormal' | 'inPlace' | 'misplaced'

export const verdictOf = ({ fromLatticeId }: BookParams, title: string): Verdict =>
  !fromLatticeId ? 'abnormal' : fromLatticeId === title ? 'inPlace' : 'misplaced'

/** Unlike the price on a reader's book card, this one has no minimum. */
export function loanPrice({ rent, discount, defaultDiscount }: BookParams, monthDiscount: number) {
  const factor = Number(discount) ? discount : defaultDiscount
  const cents = Math.round(mul(mul(rent ?? undefined, 100), mul(factor ?? undefined, 100)) / 100)
  return fixed(Math.round(mul(mul(cents, monthDiscount), 10)) / 100)
}

export function salePrice({ secondPrice, secondHandFineness }: BookParams, table: FinenessDiscount[]) {
  const grade = gradeName(secondHandFineness)
  const entry = table.find(({ name }) => grade && name === grade)
  return secondPrice && entry ? fixed(mul(secondPrice, entry.disCount)) : '0.00'
}
