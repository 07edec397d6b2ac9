/** The width of a text in some font: `pen.measure(style)`. */
export type Measure = (text: string) => number

export type Words = string | number | null | undefined

// By code points, so that an emoji is never split.
const charactersOf = (text: Words) => [...String(text ?? '')]

function wrap(text: Words, isFull: (line: string, next: string) => boolean) {
  const lines: string[] = []
  let line = ''
  for (const character of charactersOf(text)) {
    if (line && isFull(line, character)) {
      lines.push(line)
      line = ''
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
      const rest = charactersOf(paragraph)
      const spaces = rest.filter((character) => character === ' ').length
      const cut: string[] = []
      for (let length = lineLength + Math.ceil(spaces / 2); rest.length; length = lineLength)
        cut.push(rest.splice(0, length).join(''))
      return cut
    })
  return limit(lines, most, kept)
}
