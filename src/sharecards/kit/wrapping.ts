/** The width of a text in some font: `pen.measure(style)`. */
export type Measure = (text: string) => number

export type Words = string | number | null | undefined

// By code points, so that an emoji is never split.
const charactersOf = (text: Words) => [...String(text ?? '')]

const closingMark = /[，。、；：！？）》」』】”’]/
/** The last character of a line with the marks after it, unless they are all of the line. */
const lineEnd = new RegExp(`(.)(.${closingMark.source}{0,2})$`, 'u')

function wrap(text: Words, isFull: (line: string, next: string, row: number) => boolean) {
  const lines: string[] = []
  let line = ''
  for (const character of charactersOf(text)) {
    if (line && isFull(line, character, lines.length)) {
      // Chinese text starts no line with a closing mark: the character before it moves down too.
      const carried = (closingMark.test(character) && lineEnd.exec(line)?.[2]) || ''
      lines.push(line.slice(0, line.length - carried.length))
      line = carried
    }
    line += character
  }
  return line ? [...lines, line] : lines
}

/** Keeps the first `most` lines; when there were more, the last one keeps `kept` characters and ends in "...". */
function limit(lines: string[], most: number, kept?: number) {
  if (lines.length <= most) return lines
  return [
    ...lines.slice(0, most - 1),
    `${charactersOf(lines[most - 1])
      .slice(0, kept)
      .join('')}...`,
  ]
}

/** Wraps so that no line is wider than `width`. */
export function breakTextLines(text: Words, width: number, measure: Measure, most = Infinity) {
  const lines = wrap(text, (line, next) => measure(line + next) > width)
  return limit(lines, most, -1)
}

/** Wraps after the character that reaches `width`: a line may be a little wider, so draw it with `maxWidth`. */
export function fillLines(text: Words, width: number, measure: Measure, most = Infinity) {
  const lines = wrap(text, (line) => measure(line) >= width)
  return limit(lines, most)
}

const lineLength = 22

/** Wraps each paragraph by its number of characters. Spaces are narrow, so the first line gains half a one for each. */
export function splitParagraphLines(text: Words, most: number, kept: number) {
  const lines = String(text ?? '')
    .split(/[\r\n]+/)
    .flatMap((paragraph) => {
      const gain = Math.ceil((paragraph.split(' ').length - 1) / 2)
      return wrap(paragraph, (line, _, row) => charactersOf(line).length >= lineLength + (row ? 0 : gain))
    })
  return limit(lines, most, kept)
}
