import { beforeEach, expect, test } from 'vitest'
import { useSearchBar } from './useSearchBar'

let told: unknown[][]
let bar: ReturnType<typeof useSearchBar>
const shown = () => ({ text: bar.text.value, chip: bar.chip.value })

beforeEach(() => {
  told = []
  bar = useSearchBar((...event: unknown[]) => void told.push(event))
})

test('a typed text becomes a chip and comes back into the field', () => {
  bar.type(' 边城 ')
  bar.commit()
  expect(bar.chip.value).toBe('边城')
  bar.commit()
  expect(told).toEqual([
    ['searchName', '边城'],
    ['update:searched', '边城'],
    ['searchResult', true],
    ['update:searched', '边城'],
    ['searchResult', true],
  ])

  told.length = 0
  bar.edit()
  expect(shown()).toEqual({ text: ' 边城 ', chip: '' })
  expect(told).toEqual([
    ['keyResult', false],
    ['update:fouce', true],
  ])
})

test('results go with their text, whether the chip is tapped or the field is emptied by hand', () => {
  const emptied = [
    ['update:searched', ''],
    ['searchName', ''],
  ]
  bar.type('边城')
  bar.commit()
  told.length = 0
  bar.clear()
  expect(shown()).toEqual({ text: '', chip: '' })
  expect(told).toEqual(emptied)

  bar.type('边')
  told.length = 0
  bar.type('')
  bar.type('  ')
  expect(told).toEqual(emptied)
})

test('a text in work outlives the keyboard', () => {
  bar.type('The Old ')
  bar.edit()
  expect(bar.text.value).toBe('The Old ')
})

test('a term that the page puts in shows as a chip and can be edited', () => {
  bar.parentMsg('呐喊')
  expect(bar.chip.value).toBe('呐喊')
  expect(told).toEqual([])
  bar.edit()
  expect(bar.text.value).toBe('呐喊')
})
