import { beforeEach, expect, test, vi } from 'vitest'
import { useSearchBar } from './useSearchBar'

const showToast = vi.hoisted(() => vi.fn())
vi.mock('@/runtime/overlays', () => ({ showToast }))

let told: unknown[][]
let bar: ReturnType<typeof useSearchBar>
const shown = () => ({ text: bar.text.value, chip: bar.chip.value })

beforeEach(() => {
  told = []
  showToast.mockReset()
  bar = useSearchBar((...event: unknown[]) => void told.push(event))
})

test('a typed text becomes a chip and comes back into the field', () => {
  bar.type(' 边城 ')
  bar.commit()
  expect(shown()).toEqual({ text: '', chip: '边城' })
  bar.commit()
  expect(told).toEqual([
    ['searchName', '边城'],
    ['searchResult', true],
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

test('blanks are no search, and an emptied field leaves the page its last text', () => {
  bar.type('  ')
  bar.commit()
  expect(showToast).toHaveBeenCalledWith('请输入搜索内容')
  expect(shown()).toEqual({ text: '', chip: '' })
  bar.type('')
  expect(told).toEqual([])
  bar.clear()
  expect(told).toEqual([['searchName', '']])
})

test('a text in work outlives the keyboard', () => {
  bar.type('The Old ')
  bar.edit()
  expect(bar.text.value).toBe('The Old ')
})

test('a term that the page puts in shows as a chip and can be edited', () => {
  bar.parentMsg('呐喊')
  expect(shown()).toEqual({ text: '', chip: '呐喊' })
  expect(told).toEqual([])
  bar.edit()
  expect(bar.text.value).toBe('呐喊')
})
