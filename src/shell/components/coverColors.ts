/** Cloth colours for books without a picture of their own: dark enough for the light label. */
const cloths = ['#2F5D62', '#8A3B3B', '#33517E', '#7A5230', '#5C6B3C', '#4A3F72', '#6E4A6B', '#3F4A5A']

/** The same book always has the same colour. */
export function clothOf(title?: string | null) {
  let mixed = 7
  for (const character of String(title ?? ''))
    mixed = Math.imul(mixed ^ character.codePointAt(0)!, 16777619) >>> 0
  return cloths[(mixed >>> 9) % cloths.length]!
}
