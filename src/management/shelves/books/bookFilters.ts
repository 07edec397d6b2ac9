import { displayCode } from '@/foundation/format/latticeCode'
import { shelfName, type BookLattice, type BookShelf } from '../../common/bookShelf'

export interface LatticeNode {
  latticeCode: string
  shelfCode: string
  text: string
}

export interface ShelfNode {
  shelfCode: string
  text: string
  /** "4号书柜" */
  name: string
  children: LatticeNode[]
}

/** A lattice's place on its shelf; after a "#" the dash belongs to the place. */
const placeOf = (latticeCode: string, shelfCode: string) =>
  latticeCode.startsWith(`${shelfCode}#`)
    ? latticeCode.slice(shelfCode.length)
    : displayCode(displayCode(latticeCode))

/** The shelves from the last to the first, with their lattices. Keepers of `several` pavilions see longer codes. */
export function shelfTree(shelves: BookShelf[], lattices: BookLattice[], several: boolean): ShelfNode[] {
  const nodes = new Map<string, ShelfNode>()
  for (const shelf of shelves) {
    const { shelfCode } = shelf
    const text = several ? shelfCode : displayCode(shelfCode)
    if (shelfCode) nodes.set(shelfCode, { shelfCode, text, name: shelfName(shelf), children: [] })
  }
  for (const { latticeCode, shelfCode } of lattices) {
    if (!latticeCode || !shelfCode) continue
    const text = several ? displayCode(latticeCode) : placeOf(latticeCode, shelfCode)
    nodes.get(shelfCode)?.children.push({ latticeCode, shelfCode, text })
  }
  return [...nodes.values()].reverse()
}

export interface Classification {
  id?: string | number | null
  parentId?: string | number | null
  classification?: string | null
  level?: string | number | null
}

export interface ClassNode {
  id: string
  classification: string
  /** 1 to 3 */
  level: number
  children: ClassNode[]
}

/** A node whose parent isn't listed is a root. One that names no level has that of its depth. */
export function classTree(rows: Classification[]) {
  const named = rows.filter(({ id, classification }) => (id ?? '') !== '' && classification)
  const ids = new Set(named.map(({ id }) => String(id)))
  const nodesOf = (some: Classification[], depth: number): ClassNode[] =>
    some.map(({ id, classification, level }) => ({
      id: String(id),
      classification: classification!,
      level: Number(level) || depth,
      children:
        depth < 3
          ? nodesOf(
              named.filter(({ parentId }) => String(parentId) === String(id)),
              depth + 1,
            )
          : [],
    }))
  return nodesOf(
    named.filter(({ parentId }) => !ids.has(String(parentId))),
    1,
  )
}

export const classFields = (node?: ClassNode) =>
  Object.fromEntries(
    [1, 2, 3].map((level) => [`classification${level}`, node?.level === level ? node.id : '']),
  )

export const noPrices = {
  rentMinPrice: '',
  rentMaxPrice: '',
  secondHandTransactionMinPrice: '',
  secondHandTransactionMaxPrice: '',
}

export type Prices = typeof noPrices

export function priceFault(prices: Prices) {
  const { rentMinPrice, rentMaxPrice } = prices
  const { secondHandTransactionMinPrice: usedMin, secondHandTransactionMaxPrice: usedMax } = prices
  if (Number(rentMinPrice) < 0) return '最低借阅金额最低不能小于0'
  if (Number(rentMaxPrice) < 0) return '最高借阅金额不能小于0'
  if (Number(usedMin) < 0) return '最低二手金额不能小于0'
  if (Number(usedMax) < 0) return '最高二手金额不能小于0'
  if (rentMaxPrice && Number(rentMinPrice) > Number(rentMaxPrice)) return '最低借阅金额不能大于最高借阅金额'
  if (usedMax && Number(usedMin) > Number(usedMax)) return '最低二手金额不能大于最高二手金额'
  return Object.values(prices).some((bound) => Number.isNaN(Number(bound))) ? '请输入数字' : undefined
}
