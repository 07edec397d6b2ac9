/** A row's list field: a list, or a text in which a comma follows each entry. */
export type Entries = string | readonly (string | null | undefined)[] | null | undefined

/** Empty and "null" entries stay as empty texts, because covers and titles are matched by position. */
export function entriesOf(value: Entries): string[] {
  if (!value) return []
  const entries = typeof value === 'object' ? value : String(value).replace(/,$/, '').split(',')
  return entries.map((entry) => (entry === 'null' ? '' : (entry ?? '')))
}

/** A name followed by "*2" when there is more than one. */
export const withCount = (name: string | null | undefined, amount: unknown) =>
  `${name ?? ''}${Number(amount) > 1 ? ` *${amount}` : ''}`
