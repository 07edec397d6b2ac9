const named = new Map(
  Object.entries({
    amp: '&',
    lt: '<',
    gt: '>',
    quot: '"',
    apos: "'",
    nbsp: '\u00a0',
    ensp: '\u2002',
    emsp: '\u2003',
  }),
)

/** Replaces character entities by their characters. The result is plain text and must never be drawn as markup. */
export const decodeEntities = (text: string) =>
  text.replace(/&(#\d+|#x[\da-f]+|[a-z]+);/gi, (entity, name: string) => {
    if (!name.startsWith('#')) return named.get(name) ?? entity
    const code = Number(`0${name.slice(1)}`)
    return code > 0 && code <= 0x10ffff ? String.fromCodePoint(code) : entity
  })

/** The paragraphs or stanzas of a text, which blank lines separate. Each keeps its own line breaks. */
export const paragraphsOf = (text: string) =>
  text
    .replace(/\r\n?/g, '\n')
    .split(/\n(?:[^\S\n]*\n)+/)
    .map((part) => part.replace(/^\s*\n|\s+$/g, ''))
    .filter(Boolean)
