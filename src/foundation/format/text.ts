/** Cuts a long text to its first characters and "...". */
export function jiequName(text: string | null | undefined, length: number) {
  if (!text || text.length <= length) return text ?? ''
  return `${[...text].slice(0, length).join('')}...`
}
