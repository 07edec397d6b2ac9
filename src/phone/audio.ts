import type { MediaSessionPlugin } from '@capgo/capacitor-media-session'
import { platform } from './platform'

export interface AudioTrack {
  src: string
  title: string
  artist?: string
  cover?: string
  /** In seconds. */
  startTime?: number
}

export type AudioEvent = 'play' | 'pause' | 'stop' | 'ended' | 'timeupdate' | 'error'

/**
 * The one player of the app. It is an audio element with the system's media controls: on Android these keep the
 * app alive behind other apps and a locked screen, on iOS the app's audio mode does.
 */
export interface BackgroundAudio {
  /** Loads a track and plays it from its start time. */
  load(track: AudioTrack): void
  play(): void
  pause(): void
  /** Stops playback and unloads the track. */
  stop(): void
  seek(seconds: number): void
  setRate(rate: number): void
  readonly paused: boolean
  readonly currentTime: number
  /** 0 until the track is known. */
  readonly duration: number
  /** Returns the function that unsubscribes. */
  on(event: AudioEvent, work: (error?: Error) => void): () => void
}

let player: BackgroundAudio | undefined

/** Undefined where nothing can play sound. */
export function backgroundAudio(): BackgroundAudio | undefined {
  if (typeof Audio === 'undefined') return undefined
  return (player ??= createPlayer(new Audio(), mediaSession()))
}

/** On iOS the web view owns the lock screen and overwrites what the plugin's native half writes there. */
const mediaSession = (): Promise<{ MediaSession: MediaSessionPlugin }> =>
  platform === 'ios'
    ? import('@capgo/capacitor-media-session/dist/esm/web').then(({ MediaSessionWeb }) => ({
        MediaSession: new MediaSessionWeb(),
      }))
    : import('@capgo/capacitor-media-session')

/** Plays a short sound once, beside the player. A sound that fails stays silent. */
export const playSound = (address: string) => void new Audio(address).play().catch(() => undefined)

function createPlayer(
  element: HTMLAudioElement,
  plugin: Promise<{ MediaSession: MediaSessionPlugin }>,
): BackgroundAudio {
  const listeners = new Map<AudioEvent, Set<(error?: Error) => void>>()
  const emit = (event: AudioEvent, error?: Error) => listeners.get(event)?.forEach((work) => work(error))

  /** The system's media controls are optional: playback goes on when they fail. */
  const controls = (use: (session: MediaSessionPlugin) => Promise<void>) =>
    void plugin.then(({ MediaSession }) => use(MediaSession)).catch(() => undefined)

  function play() {
    element.play().catch((error: Error) => {
      // Autoplay was blocked: the track stays loaded and paused.
      if (error.name === 'NotAllowedError') emit('pause')
    })
  }

  function stop() {
    // Told before unloading, which sets the position to 0: the listening report still needs it.
    emit('stop')
    element.removeAttribute('src')
    element.load()
    controls((session) => session.setPlaybackState({ playbackState: 'none' }))
  }

  function tellPosition() {
    const { duration, currentTime: position, playbackRate } = element
    if (Number.isFinite(duration)) {
      controls((session) => session.setPositionState({ duration, playbackRate, position }))
    }
  }

  element.addEventListener('playing', () => {
    controls((session) => session.setPlaybackState({ playbackState: 'playing' }))
    tellPosition()
    emit('play')
  })
  element.addEventListener('pause', () => {
    // A finished track fires `pause` before `ended`; only the latter is reported.
    if (element.ended) return
    controls((session) => session.setPlaybackState({ playbackState: 'paused' }))
    emit('pause')
  })
  element.addEventListener('ended', () => {
    controls((session) => session.setPlaybackState({ playbackState: 'paused' }))
    emit('ended')
  })
  element.addEventListener('timeupdate', () => emit('timeupdate'))
  element.addEventListener('seeked', tellPosition)
  element.addEventListener('ratechange', tellPosition)
  element.addEventListener('error', () => {
    if (element.hasAttribute('src')) emit('error', new Error(element.error?.message || '音频无法播放'))
  })

  controls(async (session) => {
    await session.setActionHandler({ action: 'play' }, play)
    await session.setActionHandler({ action: 'pause' }, () => element.pause())
    await session.setActionHandler({ action: 'stop' }, stop)
    await session.setActionHandler({ action: 'seekto' }, ({ seekTime }) => {
      if (typeof seekTime === 'number') element.currentTime = seekTime
    })
  })

  return {
    load({ src, title, artist = '', cover, startTime = 0 }) {
      element.src = startTime ? `${src}#t=${startTime}` : src
      controls((session) => session.setMetadata({ title, artist, artwork: cover ? [{ src: cover }] : [] }))
      play()
    },
    play,
    pause: () => element.pause(),
    stop,
    seek: (seconds) => void (element.currentTime = seconds),
    setRate(rate) {
      // A new track starts with the default rate.
      element.defaultPlaybackRate = rate
      element.playbackRate = rate
    },
    get paused() {
      return element.paused
    },
    get currentTime() {
      return element.currentTime
    },
    get duration() {
      return Number.isFinite(element.duration) ? element.duration : 0
    },
    on(event, work) {
      const works = listeners.get(event) ?? new Set()
      listeners.set(event, works.add(work))
      return () => void works.delete(work)
    },
  }
}
