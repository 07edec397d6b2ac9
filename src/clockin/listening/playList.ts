import { shallowRef } from 'vue'
import { audio } from '@/foundation/audio/audioPlayer'
import { queryRecordings, type BookCategoryRecording } from '@/foundation/audio/recording'
import { mergeRows } from '@/foundation/request/paging'
import { rowsOf } from '@/foundation/request/rowsOf'
import { showToast } from '@/runtime/overlays'
import type { Direction } from './neighbours'

type Edge = 'top' | 'bottom'

/** What the `orderType` of a player's page says. */
export const playOrders = { newest: 2, hot: 3 } as const

/** A window of recordings around the one that the player was opened with, the largest order key first. */
export function usePlayList(orderType: number, shown: () => BookCategoryRecording | undefined) {
  const listeningList = shallowRef<BookCategoryRecording[]>([])
  const keyName = orderType === playOrders.newest ? 'activeSortUid' : 'recommendSortTime'
  const loading = { top: false, bottom: false }

  const keyOf = (recording?: BookCategoryRecording) =>
    [recording?.[keyName], recording?.extendFields?.[keyName]].find((key) => (key ?? '') !== '')

  /** The recordings beyond an anchor, in the list's order. */
  async function beyond(edge: Edge, anchor: unknown, flag?: 'wutip') {
    const fields = {
      pageNum: 1,
      sortType: orderType === playOrders.hot ? 3 : '',
      pageSize: 7,
      [keyName + (edge === 'top' ? 'Gt' : 'Le')]: anchor,
      excludeRecordingId: shown()?.id,
      sortOrder: edge === 'top' ? 1 : 2,
    }
    const rows = (rowsOf(await queryRecordings(fields, flag)) ?? []).filter(({ id }) => id)
    return edge === 'top' ? rows.reverse() : rows
  }

  async function initListeningList() {
    const middle = shown()!
    const anchor = keyOf(middle)
    const parts =
      anchor === undefined ? [] : await Promise.all([beyond('top', anchor), beyond('bottom', anchor)])
    const [above = [], below = []] = parts.map((rows) =>
      rows.filter(({ id }) => String(id) !== String(middle.id)),
    )
    listeningList.value = mergeRows(above, [middle, ...below])
  }

  /** Resolves with whether the list has grown. */
  async function loadListeningListByEdge(edge: Edge, flag?: 'wutip') {
    const anchor = keyOf(listeningList.value.at(edge === 'top' ? 0 : -1))
    if (loading[edge] || anchor === undefined) return false
    loading[edge] = true
    const rows = await beyond(edge, anchor, flag)
    loading[edge] = false
    const list = listeningList.value
    const fresh = rows.filter(({ id }) => !list.some((known) => known.id === id))
    if (fresh.length) listeningList.value = edge === 'top' ? [...fresh, ...list] : [...list, ...fresh]
    return fresh.length > 0
  }

  function position() {
    const indexOf = (wanted?: string) =>
      listeningList.value.findIndex(({ id }) => String(id) === String(wanted))
    const playing = indexOf(audio.backgroundAudioContextId)
    return playing < 0 ? indexOf(shown()?.id) : playing
  }

  /** The recording to switch to; past the end of the data it wraps. Undefined when the track is no longer the same. */
  async function neighbour(direction: Direction) {
    if (!listeningList.value.length) return void showToast('播放列表加载中')
    const step = direction === 'next' ? 1 : -1
    const near = listeningList.value[Math.max(0, position()) + step]
    if (near) return near
    const current = audio.backgroundAudioContextId
    const grown = await loadListeningListByEdge(direction === 'next' ? 'bottom' : 'top', 'wutip')
    if (audio.backgroundAudioContextId !== current) return
    const list = listeningList.value
    return (grown && position() >= 0 && list[position() + step]) || list.at(direction === 'next' ? 0 : -1)
  }

  return { listeningList, initListeningList, loadListeningListByEdge, neighbour }
}

export type PlayList = ReturnType<typeof usePlayList>
