/** Truncates a text to `length` characters plus "...". */
export function jiequName(value: string | number | null | undefined, length: number) {
  const text = String(value ?? '')
  if (text.length <= length) return text
  return `${[...text].slice(0, length).join('')}...`
}

/** A count on a badge. */
export const badgeText = (count: number) => (count > 99 ? '99+' : String(count))

/** Any value as text without blanks around it; empty when it is missing. */
export const trimmed = (value: unknown) => String(value ?? '').trim()

export const twoDigits = (value: number) => String(value).padStart(2, '0')

/** A typed bound of a filter; undefined when it is empty or not a number. */
export const boundOf = (text: string) =>
  text.trim() && Number.isFinite(Number(text)) ? Number(text) : undefined
