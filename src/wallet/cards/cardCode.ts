const bare = (text: string) => text.replace(/[\u4e00-\u9fa5\s-]/g, '')

/** `text` is `last` with one stretch taken out. */
function isDeletion(text: string, last: string) {
  let same = 0
  while (same < text.length && text[same] === last[same]) same++
  return text.length < last.length && last.endsWith(text.slice(same))
}

/** A card's code in groups of four after a change of the field. Deleting never brings a dash back. */
export function groupCode(text: string, last: string) {
  if (isDeletion(text, last)) return text
  const characters = bare(text).slice(0, 16)
  if (characters === bare(last)) return last
  const grouped = characters.replace(/(.{4})(?=.)/g, '$1-')
  return characters.length === 8 ? `${grouped}-` : grouped
}

/** Where the caret stands in the grouped code: after the same character as in the typed text. */
export function caretIn(grouped: string, text: string, caret: number) {
  if (grouped === text) return caret
  if (caret === text.length) return grouped.length
  const count = bare(text.slice(0, caret)).length
  let place = 0
  while (place < grouped.length && bare(grouped.slice(0, place)).length < count) place++
  return place
}
