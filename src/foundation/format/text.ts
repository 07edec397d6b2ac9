/** Truncates a text to `length` characters plus "...". */
export function jiequName(value: string | number | null | undefined, length: number) {
  const text = String(value ?? '')
  if (text.length <= length) return text
  return `${[...text].slice(0, length).join('')}...`
}

/** A count on a badge. */
export const badgeText = (count: number) => (count > 99 ? '99+' : String(count))
