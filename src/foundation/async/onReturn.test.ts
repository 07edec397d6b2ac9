// @vitest-environment happy-dom
import { createApp, nextTick, reactive } from 'vue'
import { expect, test, vi } from 'vitest'
import { pageKey, type Page } from '@/runtime/pages'
import { onReturn } from './onReturn'

test('a page reads anew after a long absence, until the newest reading has succeeded', async () => {
  vi.useFakeTimers({ toFake: ['Date'] })
  const answers: ((rows: unknown) => void)[] = []
  const page = reactive({ visible: true }) as Page
  createApp({
    setup() {
      onReturn(() => new Promise((resolve) => answers.push(resolve)))
      return () => null
    },
  })
    .provide(pageKey, page)
    .mount(document.createElement('div'))

  /** How many readings there have been by the time the page shows again. */
  async function readingsAfter(minutes: number) {
    page.visible = false
    await nextTick()
    vi.advanceTimersByTime(minutes * 60_000)
    page.visible = true
    await nextTick()
    return answers.length
  }

  expect(await readingsAfter(9)).toBe(0)
  expect(await readingsAfter(600)).toBe(1)
  answers[0]!(undefined)
  expect(await readingsAfter(1), 'the first one has failed').toBe(2)
  expect(await readingsAfter(1), 'the second one hangs').toBe(3)
  answers[2]!([])
  answers[1]!(undefined)
  expect(await readingsAfter(1), 'the third one has brought the rows').toBe(3)
})
