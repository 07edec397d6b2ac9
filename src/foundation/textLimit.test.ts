// @vitest-environment happy-dom
import { expect, test, vi } from 'vitest'
import { longToast } from './longToast'
import { tellCutInput } from './textLimit'

vi.mock('./longToast', () => ({ longToast: vi.fn() }))

test("a pasted text that the field can't take whole is told, counting what stays in it", () => {
  tellCutInput()
  const field = document.body.appendChild(document.createElement('textarea'))
  field.maxLength = 10
  field.value = '湖边的一章'
  const isTold = (data: string, from: number, to: number) => {
    vi.mocked(longToast).mockClear()
    field.setSelectionRange(from, to)
    field.dispatchEvent(new InputEvent('beforeinput', { data, bubbles: true }))
    return vi.mocked(longToast).mock.calls.length > 0
  }
  expect(isTold('和另外四章', 5, 5)).toBe(false)
  expect(isTold('和另外的四章', 5, 5)).toBe(true)
  expect(isTold('和另外的四章', 0, 5)).toBe(false)
})
