import { defineStore } from 'pinia'
import { markRaw } from 'vue'
import { backgroundAudio, type BackgroundAudio } from '@/phone/audio'
import { onAppHide } from '@/runtime/appEvents'
import { showToast } from '@/runtime/overlays'
import { trackOf, type ListeningItem, type Track } from './listeningItem'
import { newSession, noSession, takeReport, tick } from './listenSession'
import { getData, inPassing } from '../request'
import { pinia } from '../store'

type AudioStatus = '' | 'loading' | 'play' | 'pause' | 'stop' | 'playEnded' | 'error'

/** Grace period during a track change, in which pause and stop events still come from the old track. */
const switchingTime = 800

const noTrack = () => ({
  backgroundAudioContextTime: 0,
  backgroundAudioContextId: '',
  backgroundAudioContextTitle: '',
  backgroundAudioContextSinger: '',
  backgroundAudioContextCover: '',
  backgroundAudioContextDuration: 0,
  backgroundAudioContextRemoteSrc: '',
})

const useAudio = defineStore('audio', {
  state: () => ({
    backgroundAudioContext: null as BackgroundAudio | null,
    backgroundAudioContextStatus: '' as AudioStatus,
    backgroundAudioContextError: '',
    backgroundAudioContextRate: 1,
    ...noTrack(),
    /** Incremented whenever a recording plays to its end; pages watch it to start the next one. */
    backgroundAudioEndedSequence: 0,
    backgroundAudioEndedId: '',
    _backgroundAudioSwitching: false,
    backgroundAudioExplicitStop: false,
    ...noSession(),
  }),

  getters: {
    isListeningItemActive: (state) => (id: string | number | undefined) =>
      String(id ?? '') === state.backgroundAudioContextId &&
      ['play', 'pause'].includes(state.backgroundAudioContextStatus),
  },

  actions: {
    /** Plays an item from its start, at its own speed. False when it has no source. */
    createBackgroundAudioContext(item: ListeningItem) {
      const track = trackOf(item)
      if (!track) showToast('暂无有效音频地址')
      return !!track && start(track, track.rate)
    },

    /** Plays an item in place of the current one, at the speed that the user has chosen. */
    replayBackgroundAudioContext(item: ListeningItem) {
      const track = trackOf(item)
      if (!track) showToast('暂无有效音频地址')
      return !!track && start(track)
    },

    nextBackgroundAudioContext(item: ListeningItem) {
      const track = trackOf(item)
      return !!track && start(track)
    },

    prevBackgroundAudioContext(item: ListeningItem) {
      return this.nextBackgroundAudioContext(item)
    },

    playListeningItem(item: ListeningItem) {
      const track = trackOf(item)
      if (!track) return showToast('暂无有效音频地址')
      const status = this.backgroundAudioContextStatus
      if (track.id === this.backgroundAudioContextId) {
        if (status === 'play' || status === 'loading') return
        if (status === 'pause') return this.continueBackgroundAudioContext()
      }
      start(track, this.backgroundAudioContextId || this.backgroundAudioContext ? undefined : track.rate)
    },

    /** Toggles play and pause for an item. */
    toggleListeningPlay(item: ListeningItem) {
      const current = this.backgroundAudioContextId
      if (!current || String(item.id || item.categoryId) !== current) return this.playListeningItem(item)
      if (this.backgroundAudioContextStatus === 'play') this.pauseBackgroundAudioContext()
      else this.resumeListeningPlay()
    },

    /** Resumes the current item; restarts it if it has ended or failed. */
    resumeListeningPlay() {
      const status = this.backgroundAudioContextStatus
      if (status === 'loading' || status === 'play') return
      if (status === 'pause' || !status) return this.continueBackgroundAudioContext()
      if (!this.backgroundAudioContextRemoteSrc) return showToast('请重新选择音频')
      this.replayBackgroundAudioContext({
        id: this.backgroundAudioContextId,
        title: this.backgroundAudioContextTitle,
        singer: this.backgroundAudioContextSinger,
        cover: this.backgroundAudioContextCover,
        duration: this.backgroundAudioContextDuration,
        remoteSrc: this.backgroundAudioContextRemoteSrc,
      })
    },

    pauseBackgroundAudioContext() {
      withPlayer((player) => {
        count()
        report('rest')
        player.pause()
        this.backgroundAudioContextStatus = 'pause'
      })
    },

    continueBackgroundAudioContext() {
      withPlayer((player) => {
        this.listenSessionLastTickAt = Date.now()
        this.backgroundAudioContextStatus = 'loading'
        player.play()
      })
    },

    seekBackgroundAudioContext(seconds: number) {
      withPlayer((player) => {
        player.seek(seconds)
        this.backgroundAudioContextTime = seconds
      })
    },

    setBackgroundAudioContextRate(rate: number) {
      if (this.backgroundAudioContextStatus === 'error') return
      withPlayer((player) => {
        player.setRate(rate)
        this.backgroundAudioContextRate = rate
      })
    },

    stopBackgroundAudioContext() {
      endSession()
      const player = this.backgroundAudioContext
      this.backgroundAudioExplicitStop = !!player
      player?.stop()
      letGo()
    },

    closeBackgroundAudioContext() {
      this.stopBackgroundAudioContext()
    },

    /** Tells the server what has been listened to since the last report. */
    flushListenProgress() {
      count()
      report('rest')
    },
  },
})

/** The app-wide audio player; playback continues across pages. */
export const audio = useAudio(pinia)

onAppHide(() => audio.flushListenProgress())

const count = () => tick(audio, audio.backgroundAudioContextStatus === 'play', Date.now())

function report(kind: 'start' | 'step' | 'rest') {
  const position = audio.backgroundAudioContext?.currentTime ?? audio.backgroundAudioContextTime
  const due = takeReport(audio, kind, position)
  if (due) void inPassing(() => getData('/client/bookCategoryRecording/addPlayHistory', due, 'wutip'))
}

function endSession() {
  count()
  report('rest')
  audio.$patch(noSession())
}

function letGo() {
  audio.$patch({ ...noTrack(), backgroundAudioContext: null, backgroundAudioContextStatus: 'stop' })
  audio.backgroundAudioExplicitStop = false
}

function withPlayer(use: (player: BackgroundAudio) => void) {
  const player = audio.backgroundAudioContext
  if (!player) return
  try {
    use(player)
  } catch (error) {
    playbackFailed(error)
  }
}

function playbackFailed(error: unknown) {
  endSession()
  const { message, code } = (error ?? {}) as { message?: string; code?: string }
  audio._backgroundAudioSwitching = false
  audio.backgroundAudioContextStatus = 'error'
  audio.backgroundAudioContextError = message || '未知播放错误'
  const unavailable = code === 'AUDIO_UNAVAILABLE'
  showToast(unavailable ? '当前App缺少音频能力，请安装新版App' : '音频播放失败，请重试')
}

let bound = false

function takePlayer(): BackgroundAudio {
  const player = backgroundAudio()
  if (!player) throw Object.assign(new Error('这台设备不能播放音频'), { code: 'AUDIO_UNAVAILABLE' })
  if (!bound) listen(player)
  bound = true
  return (audio.backgroundAudioContext = markRaw(player))
}

let switched: ReturnType<typeof setTimeout> | undefined

/** Without `rate`, the user's playback speed is kept. */
function start(track: Track, rate = audio.backgroundAudioContextRate) {
  try {
    const player = takePlayer()
    endSession()
    clearTimeout(switched)
    audio._backgroundAudioSwitching = true
    if (['play', 'pause'].includes(audio.backgroundAudioContextStatus)) player.pause()
    audio.$patch({
      backgroundAudioContextTime: 0,
      backgroundAudioContextId: track.id,
      backgroundAudioContextTitle: track.title,
      backgroundAudioContextSinger: track.singer,
      backgroundAudioContextCover: track.cover,
      backgroundAudioContextDuration: track.duration,
      backgroundAudioContextRemoteSrc: track.remoteSrc,
      backgroundAudioContextRate: rate,
      backgroundAudioContextStatus: 'loading',
    })
    player.load({ src: track.src, title: track.title, artist: track.singer, cover: track.cover })
    player.setRate(rate)
    switched = setTimeout(() => (audio._backgroundAudioSwitching = false), switchingTime)
    return true
  } catch (error) {
    playbackFailed(error)
    return false
  }
}

function listen(player: BackgroundAudio) {
  player.on('play', () => {
    audio.backgroundAudioContextError = ''
    audio.backgroundAudioContextStatus = 'play'
    const now = Date.now()
    if (!audio.listenSessionId && audio.backgroundAudioContextId) {
      audio.$patch(newSession(audio.backgroundAudioContextId, now))
      report('start')
    }
    audio.listenSessionLastTickAt = now
  })

  player.on('pause', () => {
    // The old track's pause event can arrive after the new one has started, and autoplay of the new one may be
    // blocked.
    if (audio._backgroundAudioSwitching && !player.paused) return
    count()
    audio.backgroundAudioContextStatus = 'pause'
    report('rest')
  })

  player.on('stop', () => {
    if (audio.backgroundAudioExplicitStop) return
    if (audio._backgroundAudioSwitching || audio.backgroundAudioContextStatus === 'playEnded') return
    endSession()
    audio.backgroundAudioContextTime = 0
    audio.backgroundAudioContextStatus = 'stop'
  })

  player.on('ended', () => {
    count()
    report('rest')
    audio.backgroundAudioEndedId = audio.backgroundAudioContextId
    audio.backgroundAudioEndedSequence++
    audio.backgroundAudioContextTime = 0
    audio.backgroundAudioContextStatus = 'playEnded'
  })

  player.on('timeupdate', () => {
    if (!audio.backgroundAudioContext) return
    count()
    audio.backgroundAudioContextTime = player.currentTime
    report('step')
  })

  player.on('error', playbackFailed)
}
