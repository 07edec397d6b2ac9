// @vitest-environment happy-dom
import { createPinia } from 'pinia'
import { createApp, h, nextTick, ref, type SetupContext } from 'vue'
import { beforeEach, expect, it, vi } from 'vitest'
import { noReply, post } from '@/foundation/request'
import Serialbooks from './serialbooks.vue'

vi.mock('@/foundation/request', async (original) => ({ ...(await original<object>()), post: vi.fn() }))
// Stands in for the popup's frame and shows `btnText` on its button, so that `tap` can find it by
// its label.
vi.mock('@/shell/components/bg.vue', () => ({
  default: {
    inheritAttrs: false,
    props: ['btnText'],
    emits: ['clickbtn', 'clickClose'],
    setup: (props: { btnText: string }, { slots, emit }: SetupContext) => {
      const button = () => h('button', { onClick: () => emit('clickbtn') }, props.btnText)
      return () => [slots.default?.(), button()]
    },
  },
}))

/**
 * BJ2 is marked as no longer selectable, and BJ3 has no `newBookId`, so `seriesId` gives it an
 * empty id for anything but a loan.
 */
const series = [
  { id: 'BJ1', newBookId: 'XB1', categoryName: '红楼梦' },
  { id: 'BJ2', newBookId: 'XB2', categoryName: '三国演义', select: true },
  { id: 'BJ3', newBookId: '', categoryName: '水浒传' },
  { id: 'BJ4', newBookId: 'XB4', categoryName: '西游记' },
]

/**
 * Type 0 is a loan and sends the titles' own ids; type 1 sends `newBookId`. `heard` records all
 * events in one list, so their order can be checked too.
 */
function open(booktype: 0 | 1) {
  const heard: string[] = []
  const visible = ref(true)
  const host = document.createElement('div')
  const render = () =>
    h(Serialbooks, {
      booktype,
      visible: visible.value,
      title: '批量添加',
      combinationNew: series,
      'onUpdate:visible': (value: boolean) => {
        visible.value = value
        heard.push('update:visible')
      },
      onGetRegeo: () => heard.push('getRegeo'),
      onBookBasket: () => heard.push('bookBasket'),
    })
  createApp({ render }).use(createPinia()).mount(host)
  async function tap(text: string) {
    const button = [...host.querySelectorAll('button')].find((one) => one.textContent!.includes(text))!
    button.click()
    // Vue updates the page asynchronously; the next tap or text check needs the new state.
    await nextTick()
  }
  return { heard, host, tap }
}

beforeEach(() => {
  // Lets the tests step over the popup's delay without waiting for it.
  vi.useFakeTimers()
  // Drops the calls and the reply of the test before, so each test has to set its own reply.
  vi.mocked(post).mockReset()
})

it('adds the ticked titles of a series at once', async () => {
  vi.mocked(post).mockResolvedValue({ resultCode: '000000', resultDes: '操作成功', data: null })
  const { heard, host, tap } = open(1)
  await tap('加入书篮')
  expect(post).not.toHaveBeenCalled()

  // One can't be chosen any more, and one isn't sold as a new book.
  await tap('全选')
  // Of four titles BJ2 and BJ3 drop out, which leaves XB1 and XB4.
  expect(host.textContent).toContain('已选 2 本')
  await tap('加入书篮')
  expect(post).toHaveBeenCalledWith('/client/bookBasket/batchAdd', {
    categoryIds: 'XB1,XB4',
    times: '1',
    type: 2,
  })
  await vi.advanceTimersByTimeAsync(300)
  expect(heard).toEqual(['update:visible', 'getRegeo', 'bookBasket'])
  expect(host.textContent).toContain('已选 0 本')
})

it('keeps what is ticked when the server refuses', async () => {
  vi.mocked(post).mockResolvedValue(noReply)
  const { heard, host, tap } = open(0)
  await tap('水浒传')
  await tap('加入书篮')
  await vi.advanceTimersByTimeAsync(300)
  expect(vi.mocked(post).mock.calls[0]![1]).toMatchObject({ categoryIds: 'BJ3', type: 1 })
  // Even after the same 300 ms nothing is reported: the popup stays open and the tick remains for
  // another try.
  expect(heard).toEqual([])
  expect(host.textContent).toContain('已选 1 本')
})
