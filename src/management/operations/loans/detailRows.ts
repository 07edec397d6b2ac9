export interface DetailRow {
  label: string
  /** The field of the order that the row shows. */
  code: string
  /** Least width of the label; "300rpx" by default. */
  labelWid?: string
  /** Shown in place of the field, unless it is empty. */
  showValue?: string
}

/** A customer's name, after their public number where they have one. */
export const numberedName = ({ userName, shareBookNo }: { userName?: unknown; shareBookNo?: unknown }) =>
  `${shareBookNo ? `(${shareBookNo})` : ''}${userName ?? ''}`

export function rowValue(info: object | null | undefined, { code, showValue }: DetailRow) {
  const fields = (info ?? {}) as Record<string, unknown>
  return showValue || (code === 'userName' ? numberedName(fields) : String(fields[code] ?? ''))
}
