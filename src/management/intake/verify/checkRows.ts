// The rows of a check: the books that passed and those that did not.
import type { Amount } from '@/foundation/money'
import type { Sparse } from '@/foundation/records/sparse'
import { _xiatou, type Code, type Reasons } from '@/foundation/status/statusNames'
import type { CatalogueEntry } from '../catalogue/catalogueEntry'

interface Grading {
  depreciationRate: string
  secondHandFineness: Code
  /** 1 new, 2 used */
  secondHandFinenessType: Code
  /** The used grade, 1 to 5 for A to E. */
  appearance: Code
  pageQuality: Code
}

/** A title with the grade of one copy. Its `id` is the copy's, and empty until the row is stored. */
export type QualifiedRow = CatalogueEntry & Sparse<Grading>

export type UnqualifiedRow = Sparse<{
  id: string
  categoryName: string
  author: string
  bookNum: Amount
  /** Reason ids joined by commas, perhaps followed by "@@@@" and a free text. */
  reasion: string
  /** 1 donate, 2 recycle */
  dealType: Code
  /** Photo ids, joined by commas. */
  qualifiedImg: string
}>

export interface CheckLists {
  qualifieds: QualifiedRow[]
  unqualified: UnqualifiedRow[]
}

/** The lists with the ids of the stored rows that were removed from them, joined by commas. */
export interface CheckChanges extends CheckLists {
  deleteQualifiedItemsIds: string
  deleteUnQualifiedItemIds: string
}

const numbered = <Row>(rows: Row[]) => rows.map((row, index) => ({ ...row, position: index + 1 }))

export const withPositions = ({ qualifieds, unqualified }: CheckLists) => ({
  qualifieds: numbered(qualifieds),
  unqualified: numbered(unqualified),
})

/** Sets and groups of rejected books count their volumes. */
export const countBooks = ({ qualifieds, unqualified }: CheckLists) =>
  [...qualifieds, ...unqualified].reduce((total, { bookNum }) => total + (Number(bookNum) || 1), 0)

const isMissing = (value: unknown) => ['', 'null', 'undefined'].includes(String(value).trim())

/** What the first incomplete row lacks; undefined when the check can be committed. */
export function rowFault({ qualifieds, unqualified }: CheckLists) {
  const fault = (list: string, index: number, lack: string) =>
    `${list}中第${index + 1}本${lack}，请检查后再操作!`
  for (const [index, row] of qualifieds.entries()) {
    if (isMissing(row.categoryName)) return fault('合格图书', index, '书名未填写')
    if (isMissing(row.depreciationRate)) return fault('合格图书', index, '新旧程度未填写')
  }
  for (const [index, row] of unqualified.entries()) {
    if (isMissing(row.reasion)) return fault('不合格图书', index, '不合格类型未选择')
    if (isMissing(row.qualifiedImg)) return fault('不合格图书', index, '图片未上传')
  }
}

export const rejectionReasons = _xiatou[0]!

export const writeReasons = ({ codes, other }: Reasons) => codes.join(',') + (other && `@@@@${other}`)

/** Why a group of rejected books can't be saved; undefined when it can. */
export function rejectionFault(count: string, reasons: Reasons, qualifiedImg: string) {
  if (!count) return '请输入不合格册数'
  if (Number(count) === 0) return '册数不能为0'
  if (!/^\d+$/.test(count)) return '请输入不合格册数'
  if (!qualifiedImg) return '请选择图片'
  if (!writeReasons(reasons)) return '请选择不合格类型'
}
