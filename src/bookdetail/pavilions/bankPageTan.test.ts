// @vitest-environment happy-dom
import { createPinia } from 'pinia'
import { createApp, h, ref, type SetupContext } from 'vue'
import { beforeEach, expect, test, vi } from 'vitest'
import { getData } from '@/foundation/request'
import { setStorage } from '@/phone/storage'
import BankPageTan from './bankPageTan.vue'
import type { PavilionStock } from '../shared/usePavilionStock'

// Only `getData` is replaced; the helpers that judge a reply stay real, so the mocked replies need
// a real `resultCode`.
vi.mock('@/foundation/request', async (original) => ({ ...(await original<object>()), getData: vi.fn() }))
vi.mock('@/shell/components/bg.vue', () => ({
  default: {
    inheritAttrs: false,
    emits: ['clickbtn'],
    setup: (_: object, { slots, emit }: SetupContext) => {
      const button = () => h('button', { onClick: () => emit('clickbtn') }, '确定')
      return () => [slots.default?.(), button()]
    },
  },
}))
// Renders the slot once for each row. `rows` is read inside the render function, so rows that
// arrive after mounting still appear.
vi.mock('../shared/pavilionList.vue', () => ({
  default: {
    props: ['stock'],
    setup:
      ({ stock }: { stock: PavilionStock }, { slots }: SetupContext) =>
      () =>
        stock.rows.value.map((row) => slots.default?.({ row })),
  },
}))

/**
 * Sorted by distance, so A1 is the first copy of the nearest pavilion.
 */
const pavilions = [
  { warehouse: '近', warehouseCode: '1', distance: 1, bookItemCategoryList: [{ id: 'A1' }, { id: 'A2' }] },
  { warehouse: '远', warehouseCode: '2', distance: 2, bookItemCategoryList: [{ id: 'B1' }] },
]

// With a stored city, `useNearbyCopies` takes the last position and doesn't ask for the location.
beforeEach(() => {
  setStorage('cityName', { id: '1', name: '济南市' })
  vi.mocked(getData).mockResolvedValue({ resultCode: '000000', data: pavilions })
})

async function open(shuhaoid?: string) {
  const heard: unknown[] = []
  const visible = ref(true)
  const host = document.createElement('div')
  const render = () =>
    h(BankPageTan, {
      from: 'bookDetails',
      findbookchuan: { categoryId: 'BJ1', shuhaoid },
      visible: visible.value,
      'onUpdate:visible': (value: boolean) => (visible.value = value),
      onJiaruKuan: ({ id }: { id: string }) => heard.push(id),
    })
  createApp({ render }).use(createPinia()).mount(host)
  // The rows load asynchronously; a tap before one copy is checked would find no choice to
  // confirm.
  await vi.waitFor(() => expect(host.querySelector('[aria-checked="true"]')).toBeTruthy())
  // Takes the first button that contains the text and throws if there is none.
  const tap = (text: string) =>
    [...host.querySelectorAll('button')].find((one) => one.textContent!.includes(text))!.click()
  return { heard, tap }
}

// Each `heard` list holds exactly one id, which also shows that tapping a copy reports nothing
// until 确定 is tapped.
test('the nearest copy is meant, unless one was chosen before or is tapped', async () => {
  const nearest = await open()
  nearest.tap('确定')
  expect(nearest.heard).toEqual(['A1'])
  const known = await open('B1')
  known.tap('确定')
  expect(known.heard).toEqual(['B1'])
  const other = await open('B1')
  other.tap('A2')
  other.tap('确定')
  expect(other.heard).toEqual(['A2'])
})
