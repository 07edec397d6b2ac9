import { expect, it, vi } from 'vitest'
import { backgroundAudio } from './audio'

vi.mock('./platform', () => ({ platform: 'ios' }))
vi.mock('@capgo/capacitor-media-session', () => ({}))

const play = vi.fn(async () => undefined)

it("on an iPhone the web view's own media session shows the track and takes the buttons", async () => {
  const handlers: Record<string, () => void> = {}
  const mediaSession = {
    metadata: undefined as unknown,
    setActionHandler: (action: string, handler: () => void) => void (handlers[action] = handler),
  }
  vi.stubGlobal('navigator', { mediaSession })
  vi.stubGlobal('window', {})
  vi.stubGlobal(
    'Audio',
    class extends EventTarget {
      play = play
      currentTime = 12
      removeAttribute = vi.fn()
      load = () => void (this.currentTime = 0)
    },
  )
  const player = backgroundAudio()!
  player.load({
    src: 'https://example.com/1.mp3',
    title: '雪国',
    cover: 'https://example.com/1.jpg',
  })
  await vi.waitFor(() => expect(Object.keys(handlers)).toEqual(['play', 'pause', 'stop', 'seekto']))
  expect(mediaSession.metadata).toMatchObject({
    title: '雪国',
    artwork: [{ src: 'https://example.com/1.jpg' }],
  })
  handlers.play!()
  expect(play).toHaveBeenCalledTimes(2)

  let stoppedAt = 0
  player.on('stop', () => (stoppedAt = player.currentTime))
  handlers.stop!()
  expect(stoppedAt).toBe(12)
})
