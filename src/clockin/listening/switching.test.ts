import { beforeEach, expect, test, vi } from 'vitest'
import { audio } from '@/foundation/audio/audioPlayer'
import { playTime } from '@/foundation/format/durations'
import { getData } from '@/foundation/request'
import { showToast } from '@/runtime/overlays'
import { trackSwitcher } from './neighbours'
import { usePlayList } from './playList'
import { lastListened } from './useOwnListening'

vi.mock('@/foundation/request', async (original) => ({ ...(await original<object>()), getData: vi.fn() }))
vi.mock('@/runtime/overlays')
vi.mock('@/foundation/audio/audioPlayer', () => {
  const play = ({ id }: { id: string }) => (audio.backgroundAudioContextId = id)
  const audio = {
    backgroundAudioContextId: '',
    prevBackgroundAudioContext: play,
    nextBackgroundAudioContext: play,
  }
  return { audio }
})

/** R1 is the hottest of 25. */
const catalogue = Array.from({ length: 25 }, (_, at) => ({ id: `R${at + 1}`, recommendSortTime: 100 - at }))

beforeEach(() => {
  vi.clearAllMocks()
  vi.mocked(getData).mockImplementation(async (_, fields) => {
    const {
      pageNum = 1,
      pageSize = 0,
      recommendSortTimeLe = 999,
      recommendSortTimeGt,
    } = fields as Record<string, number>
    const rows = recommendSortTimeGt
      ? catalogue.filter((row) => row.recommendSortTime > recommendSortTimeGt).reverse()
      : catalogue.filter((row) => row.recommendSortTime <= recommendSortTimeLe)
    return { resultCode: '000000', data: { list: rows.slice((pageNum - 1) * pageSize, pageNum * pageSize) } }
  })
})

test.each([
  ['R22', 'next', 'R23', 3, undefined],
  ['R10', 'next', 'R11', 2, undefined],
  ['R11', 'prev', 'R10', 2, undefined],
  ['R1', 'prev', 'R1', 1, '没有更多数据了！'],
  ['R25', 'next', 'R25', 4, '没有更多数据了！'],
  ['R99', 'next', 'R99', 4, '当前音频不在列表中'],
] as const)('the mini player at %s goes %s to %s', async (from, direction, to, pages, toast) => {
  audio.backgroundAudioContextId = from
  await trackSwitcher(() => 3)(direction)
  expect(audio.backgroundAudioContextId).toBe(to)
  expect(getData).toHaveBeenCalledTimes(pages)
  expect(vi.mocked(showToast).mock.lastCall?.[0]).toBe(toast)
})

test.each([
  ['closing the player', ''],
  ['choosing another recording', 'R9'],
])('%s during a switch ends it', async (_, chosen) => {
  Object.assign(audio, { backgroundAudioContextId: 'R3', backgroundAudioEndedId: 'R3' })
  const switched = trackSwitcher(() => 3)('next')
  audio.backgroundAudioContextId = chosen
  await switched
  expect(audio.backgroundAudioContextId).toBe(chosen)

  const list = usePlayList(3, () => catalogue.at(-1))
  await list.initListeningList()
  audio.backgroundAudioContextId = 'R25'
  const neighbour = list.neighbour('next')
  audio.backgroundAudioContextId = chosen
  expect(await neighbour).toBeUndefined()
})

test.each([
  ['inside the window', 12, 'R12', 'next', 'R13'],
  ['past its bottom', 12, 'R18', 'next', 'R19'],
  ['past its top', 12, 'R5', 'prev', 'R4'],
  ['past the last recording', 25, 'R25', 'next', 'R18'],
  ['before the first recording', 1, 'R1', 'prev', 'R7'],
] as const)('the play list steps %s', async (_, opened, playing, direction, to) => {
  const list = usePlayList(3, () => catalogue[opened - 1])
  await list.initListeningList()
  audio.backgroundAudioContextId = playing
  expect((await list.neighbour(direction))?.id).toBe(to)
  const ids = list.listeningList.value.map(({ id }) => Number(id.slice(1)))
  expect(ids).toEqual(ids.map((_, at) => ids[0]! + at))
})

test('times in the lists', () => {
  expect([4500, 59.9, -1, null].map(playTime)).toEqual(['75:00', '00:59', '00:00', '00:00'])
  const sent = ['2024-05-06T07:08:09', '2024/5/6 7:08', '昨天', null]
  expect(sent.map(lastListened)).toEqual(['05-06 07:08', '05-06 07:08', '昨天', '--'])
})
