import { computed, ref, shallowRef, watch } from 'vue'
import { latest } from '@/foundation/async/latest'
import { audio } from '@/foundation/audio/audioPlayer'
import {
  playable,
  recordingDetail,
  type BookCategoryRecording,
  type Playable,
} from '@/foundation/audio/recording'
import { usePlayback } from '@/foundation/audio/usePlayback'
import { imageAddress } from '@/foundation/format/images'
import { success } from '@/foundation/request'
import { timelineShareImageMixin } from '@/foundation/share/share'
import { store } from '@/foundation/store'
import { onLoad, onShareAppMessage, onShareTimeline, topPage, usePage } from '@/runtime/pages'
import { switchTo, type Direction } from './neighbours'
import { playOrders, usePlayList } from './playList'
import { useOwnListening } from './useOwnListening'

/** The recording on show in the player page, and every way from it to another. */
export function usePlayer() {
  const page = usePage()
  const orderType = Number(page.query.orderType) || playOrders.hot
  let audioId = page.query.id ?? ''

  const listeningDetails = shallowRef<Playable>()
  /** Why there is no recording. */
  const missing = ref<'none' | 'failed'>()
  const playType = ref<'loop' | 'repeat'>('loop')
  const playback = usePlayback(() => listeningDetails.value)
  const playList = usePlayList(orderType, () => listeningDetails.value)
  const own = useOwnListening()

  async function getListeningDetails() {
    const asked = audioId
    const reply = await recordingDetail(asked)
    if (asked === audioId && success(reply) && reply.data?.id) listeningDetails.value = playable(reply.data)
    return reply
  }

  async function open() {
    missing.value = audioId ? undefined : 'none'
    if (!audioId) return
    const reply = await getListeningDetails()
    if (!listeningDetails.value) return void (missing.value = success(reply) ? 'none' : 'failed')
    if (store.loginStatus) void Promise.all([own.getMyBookListeningList(), own.history.reload()])
    await playList.initListeningList()
  }
  onLoad(open)

  function syncAudioIdAndFetchDetail(entry: BookCategoryRecording) {
    audioId = String(entry.id)
    listeningDetails.value = playable(entry)
    void getListeningDetails()
  }

  function playByItem(entry: BookCategoryRecording) {
    syncAudioIdAndFetchDetail(entry)
    audio.playListeningItem(playable(entry))
    playback.applyCurrentSpeed()
  }

  const newest = latest()

  async function switchAudio(direction: Direction) {
    const entry = await newest(playList.neighbour(direction))
    if (!entry) return
    if (!audio.backgroundAudioContextId && !audio.backgroundAudioContext) return playByItem(entry)
    syncAudioIdAndFetchDetail(entry)
    switchTo(direction, entry)
    playback.applyCurrentSpeed()
  }

  watch(
    () => audio.backgroundAudioEndedSequence,
    () => {
      const ownEnding =
        playback.isCurrentTrack.value && audio.backgroundAudioEndedId === audio.backgroundAudioContextId
      if (topPage() !== page || !ownEnding) return
      if (playType.value === 'loop') void switchAudio('next')
      else audio.replayBackgroundAudioContext(listeningDetails.value!)
    },
  )

  /** A recording's own picture may be gone, while its title still has a cover. */
  function coverFailed() {
    const shown = listeningDetails.value!
    const cover = imageAddress(shown.smallImgId || shown.frontImgId)
    if (cover && cover !== shown.cover) listeningDetails.value = { ...shown, cover }
  }

  const { timelineShareImagePath } = timelineShareImageMixin(() => listeningDetails.value?.cover)
  function shareContent() {
    const order = orderType === playOrders.newest ? orderType : playOrders.hot
    const { id = audioId, categoryName } = listeningDetails.value ?? {}
    return {
      title: categoryName ? `${categoryName}｜5分钟听书` : '5分钟听书',
      imageUrl: timelineShareImagePath.value,
      query: `from=share&id=${encodeURIComponent(id)}&orderType=${order}`,
    }
  }
  onShareTimeline(shareContent)
  onShareAppMessage(() => {
    const { query, ...content } = shareContent()
    return { ...content, path: `/pagesListening/listeningDetails?${query}` }
  })

  /** The row that the lists mark. */
  const currentId = computed(() => audio.backgroundAudioContextId || String(listeningDetails.value?.id ?? ''))

  return {
    ...playback,
    listeningDetails,
    missing,
    playType,
    currentId,
    playList,
    own,
    open,
    playByItem,
    switchAudio,
    coverFailed,
  }
}
