import { beforeEach, expect, test, vi } from 'vitest'
import type { AudioEvent, AudioTrack } from '@/phone/audio'

const phone = vi.hoisted(() => {
  const works = new Map<string, (error?: Error) => void>()
  return {
    works,
    loaded: [] as AudioTrack[],
    player: {
      load: (track: AudioTrack) => void phone.loaded.push(track),
      play: vi.fn(),
      pause: vi.fn(),
      stop: () => works.get('stop')!(),
      seek: vi.fn(),
      setRate: vi.fn(),
      paused: false,
      currentTime: 0,
      duration: 0,
      on: (event: AudioEvent, work: () => void) => (works.set(event, work), () => {}),
    },
  }
})
vi.mock('@/phone/audio', () => ({ backgroundAudio: () => phone.player }))
vi.mock('../request', () => ({ getData: vi.fn(), inPassing: (work: () => unknown) => work() }))

const { audio } = await import('./audioPlayer')
const happens = (event: AudioEvent) => phone.works.get(event)!()

const first = { id: 7, audioId: 'a/7', categoryName: '边城', author: '沈从文', audioDuration: '312' }
const second = { id: 8, remoteSrc: 'https://host/8.mp3', title: '呐喊' }

beforeEach(() => {
  vi.useFakeTimers()
  audio.$reset()
  phone.loaded = []
})

test('a recording that has ended starts again with its title and its length', () => {
  audio.playListeningItem(first)
  happens('play')
  expect(audio.isListeningItemActive('7')).toBe(true)
  happens('ended')
  happens('stop')
  expect(audio).toMatchObject({ backgroundAudioContextStatus: 'playEnded', backgroundAudioEndedId: '7' })

  audio.resumeListeningPlay()
  expect(phone.loaded).toHaveLength(2)
  expect(phone.loaded[1]).toEqual(phone.loaded[0])
  expect(phone.loaded[1]).toMatchObject({ title: '边城', src: expect.stringMatching(/imageId=a%2F7$/) })
  expect(audio.backgroundAudioContextDuration).toBe(312)
})

test('a change of recording keeps the chosen speed and ignores the pause of the old one', () => {
  audio.playListeningItem(first)
  happens('play')
  audio.setBackgroundAudioContextRate(1.5)
  audio.toggleListeningPlay(second)
  happens('pause')
  expect(audio).toMatchObject({ backgroundAudioContextStatus: 'loading', backgroundAudioContextRate: 1.5 })
  expect(phone.player.setRate).toHaveBeenLastCalledWith(1.5)

  happens('play')
  vi.advanceTimersByTime(800)
  happens('pause')
  expect(audio.backgroundAudioContextStatus).toBe('pause')
})

test('a track that may only begin with a tap stands ready for it', () => {
  phone.player.play.mockClear()
  audio.playListeningItem(first)
  phone.player.paused = true
  happens('pause')
  phone.player.paused = false
  audio.toggleListeningPlay(first)
  expect(phone.player.play).toHaveBeenCalledOnce()
})

test('closing just after the start leaves nothing behind', () => {
  audio.playListeningItem(first)
  audio.closeBackgroundAudioContext()
  expect(audio).toMatchObject({
    backgroundAudioContext: null,
    backgroundAudioContextId: '',
    backgroundAudioContextStatus: 'stop',
  })
})

test.each([{ src: 'wxfile://tmp/1.mp3' }, { src: '_doc/1.mp3' }, { title: '无声' }])(
  '%o has no source',
  (item) => {
    expect(audio.createBackgroundAudioContext({ id: 9, ...item })).toBe(false)
    expect(phone.loaded).toEqual([])
  },
)
