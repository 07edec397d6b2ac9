import { computed, ref, watch } from 'vue'
import { audio } from './audioPlayer'
import type { ListeningItem } from './listeningItem'

export const speedOptions = [0.5, 0.8, 1, 1.25, 1.5, 2]

/** "1.25X", but "2.0X" */
export const speedLabel = (speed: number) => (speed === 2 ? '2.0X' : `${speed}X`)

/** The stop on a track of the given width at which a finger is. */
export function stopAt(x: number, width: number) {
  const share = width > 0 ? Math.min(Math.max(x / width, 0), 1) : 0
  return speedOptions[Math.round(share * (speedOptions.length - 1))]!
}

/** A page's recording in the app's player, at the speed that the reader has chosen. */
export function usePlayback(recording: () => ListeningItem | undefined) {
  const currentSpeed = ref(audio.backgroundAudioContextRate || 1)
  // Another page may change it meanwhile.
  watch(
    () => audio.backgroundAudioContextRate,
    (rate) => (currentSpeed.value = rate),
  )
  const isCurrentTrack = computed(() => String(recording()?.id) === audio.backgroundAudioContextId)
  const isPlaying = computed(() => isCurrentTrack.value && audio.backgroundAudioContextStatus === 'play')

  function applyCurrentSpeed() {
    if (audio.backgroundAudioContextId) audio.setBackgroundAudioContextRate(currentSpeed.value)
  }

  function togglePlay() {
    audio.toggleListeningPlay(recording()!)
    applyCurrentSpeed()
  }

  function chooseSpeed(speed: number) {
    currentSpeed.value = speed
    applyCurrentSpeed()
  }

  return { currentSpeed, isCurrentTrack, isPlaying, togglePlay, chooseSpeed, applyCurrentSpeed }
}
