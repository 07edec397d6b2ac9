// @vitest-environment happy-dom
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { ref } from 'vue'
import { getData } from '@/foundation/request'
import { markdownToHtml, replaceContent } from './answerHtml'
import { newEntry } from './sessionEntry'
import { useAnswerStream } from './useAnswerStream'

vi.mock('@/foundation/request', async (original) => ({
  ...(await original<object>()),
  getData: vi.fn(async (_: string, { categoryNameEquals }: { categoryNameEquals?: string } = {}) => ({
    resultCode: '000000',
    data: { list: categoryNameEquals === '猫&狗' ? [{ id: 'BJ1' }] : [] },
  })),
}))

beforeEach(() => void vi.useFakeTimers())
afterEach(() => {
  vi.useRealTimers()
  vi.clearAllMocks()
})

/** Steps: "2B" is chunk 2 with the text B. Gives the answers on the screen after each; "…" is one that waits. */
async function play(steps: string) {
  const list = ref([newEntry('user', '问')])
  const stream = useAnswerStream(list, () => {})
  const acts: Record<string, () => unknown> = {
    ask: stream.expectAnswer,
    stop: stream.stopAnswer,
    lost: stream.finish,
    end: () => stream.takeFrame({ type: 4 }),
    replace: () => stream.takeFrame({ type: 5, data: { content: 'X' } }),
  }
  const shown = []
  for (const together of steps.split(' ')) {
    for (const step of together.split('+')) {
      const data = { content: step[1], extra: `{"sequenceNumber":${step[0]}}` }
      void (acts[step] ? acts[step]() : stream.takeFrame({ type: 2, data }))
    }
    await vi.runAllTimersAsync()
    const answers = list.value.slice(1).map(({ content }) => content.replace(/<.*?>|\n/g, '') || '…')
    shown.push(answers.join('|') || '-')
  }
  return shown.join(' ')
}

test.each([
  ['a gap holds later chunks back', 'ask 1A 3C 2B', '… A A ABC'],
  ['a chunk before the first is lost', 'ask 2B 1A 3C end', '… … A A AC'],
  ['a stop keeps what had come', 'ask 1A 3C stop 2B end', '… A A A A AC'],
  ['an answer without chunks goes', 'ask end', '… -'],
  ['so does one whose channel is lost', 'ask lost', '… -'],
  ['a second end changes nothing', 'ask 1A end end', '… A A A'],
  ["a stopped answer's late end spares the next", 'ask 1A stop ask end 1B', '… A A A|… A|… A|B'],
  ['a replacement wins over the finishing', 'ask 1A end+replace', '… A X'],
  ['chunks that nobody asked for spare the last answer', 'ask 1A end 1B', '… A A A'],
])('%s', async (_, steps, shown) => expect(await play(steps)).toBe(shown))

test('an answer that began before the page opened is stopped', async () => {
  expect(await play('1A 2B')).toBe('- -')
  expect(getData).toHaveBeenCalledExactlyOnceWith('/client/capi/chat/stopChat')
})

test('titles are looked up once each and linked, but not inside a tag', async () => {
  const html = await replaceContent(markdownToHtml('《猫&狗》《无》《》 ![《猫&狗》](a)'))
  expect(html).toContain('<a href="/pageshome/pages/bookDetails?id=BJ1">《猫&amp;狗》</a><a>《无》</a>《》')
  expect(html).toContain('alt="《猫&amp;狗》"')
  expect(getData).toHaveBeenCalledTimes(2)
})
