/** A row of the server's dictionary. */
export interface DictionaryRow {
  pkid: number
  /** The kind of row. */
  type: string
  /** The code within the kind. */
  id: string
  name: string
  parent: string
  status: string
  remark?: null
}

const row = (type: string, pkid: number, id: string, name: string): DictionaryRow => ({
  pkid,
  type,
  id,
  name,
  parent: '-1',
  status: '1',
})

/** Why a book is not, or no longer, on a shelf; by `itemSource` - 1 of its handling record. */
export const _xiatou: DictionaryRow[][] = [
  // A shared book was not accepted.
  [
    row('10', 33, '1', '工具类图书'),
    row('10', 34, '2', '时效类图书'),
    row('10', 35, '3', '缺少ISBN码'),
    row('10', 36, '4', '批注涂改过多'),
    row('10', 57, '5', '破损严重'),
    row('10', 58, '6', '过旧过脏'),
    row('10', 59, '7', '内容质量问题'),
    row('10', 60, '8', '其它'),
  ],
  // A copy was taken off the shelf.
  [
    row('11', 37, '1', '过旧'),
    row('11', 38, '2', '损坏'),
    row('11', 39, '3', '丢失'),
    row('11', 40, '4', '长期无人借阅'),
  ],
  [{ ...row('17', 80, '1', '个人捐赠'), remark: null }],
  [{ ...row('18', 81, '1', '团体捐赠'), remark: null }],
]

/** Damage found when a returned copy is inspected. */
export const _xiatou2: DictionaryRow[] = [
  row('9', 30, '1', '批注涂改'),
  row('9', 31, '2', '破损'),
  row('9', 32, '3', '撕毁缺页'),
  row('9', 44, '4', '内页粘连'),
  row('9', 54, '5', '浸水污损'),
  row('9', 55, '6', '揉搓磨损'),
  row('9', 56, '7', '其它'),
]

export interface Suggestion extends DictionaryRow {
  /** The name once it is done. */
  name2: string
  details: string
}

/** What may be done with a book that was not accepted, by `dealType`. */
export const jianyi: Suggestion[] = [
  { ...row('12', 42, '1', '捐赠山区'), name2: '已捐赠山区', details: '将书捐赠到贫困山区学校' },
  { ...row('12', 43, '2', '环保处理'), name2: '已环保处理', details: '将书进行环保处理，收入归您所有' },
  { ...row('12', 45, '3', '自行取回'), name2: '已取回', details: '选择自取将书自行取回' },
  { ...row('12', 53, '4', '自费寄回'), name2: '已送达', details: '选择快递将书自费寄回' },
]

export interface Reasons {
  codes: string[]
  other: string
}

/** Splits a record's `reasion`: ids joined by commas, perhaps followed by "@@@@" and a free text. */
export function readReasons(reasion?: string | null): Reasons {
  const [codes = '', ...other] = String(reasion ?? '').split('@@@@')
  return { codes: codes.split(',').filter(Boolean), other: other.join('') }
}

/** The reasons by name, followed by the free text. An id that `table` lacks is skipped. */
export function reasonsInWords(reasion?: string | null, table: readonly DictionaryRow[] = _xiatou[0]!) {
  const { codes, other } = readReasons(reasion)
  const names = codes.flatMap((code) => table.find(({ id }) => id === code.trim())?.name ?? [])
  return (other ? [...names, other] : names).join('、')
}
