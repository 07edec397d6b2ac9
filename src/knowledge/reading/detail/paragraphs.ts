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

/** The paragraphs of a text; empty lines between them give way to the page's own spacing. */
export const paragraphsOf = (text: string) => text.split(/\r?\n/).filter((line) => line.trim())
