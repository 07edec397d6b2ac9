/** Truncates a text to `length` characters plus "...". */
export function jiequName(value: string | number | null | undefined, length: number) {
  const text = String(value ?? '')
  if (text.length <= length) return text
  return `${[...text].slice(0, length).join('')}...`
}
