/*
 * Pins down three ways of wrapping text: by measured width, by the character that reaches the
 * width, and by character count, each with its cut to a limited number of lines.
 */
import { expect, test } from 'vitest'
import { breakTextLines, fillLines, splitParagraphLines } from './wrapping'

/**
 * Ten per code point, so a width of 35 holds three characters and an emoji counts as one.
 */
const measure = (text: string) => [...text].length * 10

test.each([
  ['nothing', null, 35, []],
  ['exactly the most lines', '一二三四五六', 35, ['一二三', '四五六']],
  ['one character more', '一二三四五六七', 35, ['一二三', '四五...']],
  ['emoji at the edge and at the cut', '一二📚四五📚七', 35, ['一二📚', '四五...']],
  ['a full stop at the edge', '一二📚。', 35, ['一二', '📚。']],
  ['two marks at the edge', '一二。”', 35, ['一', '二。”']],
  ['characters wider than the line', '一二三', 5, ['一', '...']],
])('wrapping by width: %s', (_, text, width, lines) =>
  expect(breakTextLines(text, width, measure, 2)).toEqual(lines),
)

test('a filled line ends with the character that reaches the width', () =>
  expect(fillLines('一二三四五六七八九', 35, measure, 2)).toEqual(['一二三四', '五六七八...']))

const words = (count: number) => '书'.repeat(count)

// Three lines of 22; a cut one keeps 20. Three spaces gain ceil(3 / 2) = 2, so that first line
// holds 24.
test.each([
  ['empty paragraphs', '\n一\r\n\r\n二\n', ['一', '二']],
  ['three full lines', words(66), [words(22), words(22), words(22)]],
  ['a fourth line', words(67), [words(22), words(22), `${words(20)}...`]],
  ['a comma at the edge', `${words(22)}，好`, [words(21), '书，好']],
  ['three spaces', `a b c ${words(41)}`, [`a b c ${words(18)}`, words(22), words(1)]],
])('wrapping by count: %s', (_, text, lines) => expect(splitParagraphLines(text, 3, 20)).toEqual(lines))
