// @vitest-environment happy-dom
import { createApp, h, nextTick, ref } from 'vue'
import { expect, test, vi } from 'vitest'
import SearchField from './searchField.vue'

const showToast = vi.hoisted(() => vi.fn())
vi.mock('@/runtime/overlays', () => ({ showToast }))

function open(begin: string, required = false) {
  const text = ref(begin)
  /** What each search lists; as on a page, by the text and not by the event. */
  const listed: string[] = []
  const host = document.createElement('div')
  const render = () =>
    h(SearchField, {
      required,
      modelValue: text.value,
      'onUpdate:modelValue': (value: string) => (text.value = value),
      onSearch: () => listed.push(text.value),
    })
  createApp({ render }).mount(document.body.appendChild(host))
  const input = host.querySelector('input')!
  async function type(value: string) {
    input.value = value
    input.dispatchEvent(new Event('input'))
    await nextTick()
  }
  async function tap(label: string) {
    host.querySelector<HTMLElement>(`[aria-label="${label}"]`)!.click()
    await nextTick()
  }
  return { text, listed, input, type, tap }
}
type Field = ReturnType<typeof open>

test.each<[string, string, (field: Field) => Promise<void>, string[]]>([
  ['typing alone', '', ({ type }) => type('边城'), []],
  ['the magnifier', '边城', ({ tap }) => tap('查找'), ['边城']],
  ['the magnifier over an empty field', '', ({ tap }) => tap('查找'), ['']],
  ['the ×', '边城', ({ tap }) => tap('清除'), ['']],
  ['emptying by hand', '边城', ({ type }) => type(''), ['']],
  ['blanks over the text', '边城', ({ type }) => type('  '), ['']],
  ['blanks in an empty field', '', ({ type }) => type('  '), []],
])('%s', async (_, begin, act, listed) => {
  const field = open(begin)
  await act(field)
  expect(field.listed).toEqual(listed)
  expect(field.input.value).toBe(field.text.value)
})

test('a search that needs words asks for them, and lists anew only for an emptied field', async () => {
  const { listed, input, type, tap } = open('边城', true)
  await type(' ')
  await tap('查找')
  expect(showToast).toHaveBeenCalledWith('请输入搜索内容')
  expect(input.value).toBe('')
  expect(listed).toEqual([''])
})
