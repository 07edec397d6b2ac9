// @vitest-environment happy-dom
import { createApp, nextTick, reactive, ref, type Ref } from 'vue'
import { expect, it } from 'vitest'
import { store } from '@/foundation/store'
import { pageKey, type Page } from '@/runtime/pages'
import { useHandBack, useKnowRefresh } from './useKnowRefresh'

interface Row {
  id: string
  title: string
  show?: boolean
  browseNum?: number
}

/** Runs a setup on a page of its own. */
function pageWith<T>(setup: () => T) {
  const page = reactive({ visible: true, handlers: new Map() }) as unknown as Page
  let result!: T
  createApp({ setup: () => ((result = setup()), () => null) })
    .provide(pageKey, page)
    .mount(document.createElement('div'))
  return { page, result }
}

const listOf = (rows: Ref<Row[]>) =>
  pageWith(() => useKnowRefresh(rows, (gone) => (rows.value = rows.value.filter((row) => row !== gone))))

const makeRows = () => [
  { id: 'BN1', title: '红楼梦' },
  { id: 'BN2', title: '边城', show: false },
]

it.each([
  [
    'changed',
    {},
    [makeRows()[0], { id: 'BN2', title: '边城（二）', show: false, type: 'notes', browseNum: 8 }],
  ],
  ['deleted', { delete: true }, [makeRows()[0]]],
])('a post that was %s on its own page is so in the list', async (_, change, expected) => {
  const rows = ref<Row[]>(makeRows())
  const list = listOf(rows)
  list.result.singleRefresh(1)
  list.page.visible = false
  await nextTick()
  const post = { id: 'BN2', title: '边城（二）', browseNum: 7, ...change }
  const detail = pageWith(() => useHandBack(() => post, 'notes'))

  // Both change in one moment, as when the reader goes back.
  list.page.visible = true
  detail.page.visible = false
  await nextTick()
  expect(rows.value).toEqual(expected)
  expect(store.knowRefresh).toBeUndefined()
})

it('a list leaves alone what another one has handed over', async () => {
  const first = listOf(ref<Row[]>(makeRows()))
  first.result.singleRefresh(0)
  const rows = ref<Row[]>([{ id: 'BN1', title: '别处' }])
  listOf(rows)
  await nextTick()
  expect(rows.value[0]!.title).toBe('别处')
  expect(store.knowRefresh?.id).toBe('BN1')
})
