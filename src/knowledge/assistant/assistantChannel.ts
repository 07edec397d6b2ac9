import { parseJson } from '@/foundation/format/json'
import { settings } from '@/foundation/settings'
import { getStorage } from '@/phone/storage'
import { hideLoading, showLoading } from '@/runtime/overlays'

export * from './frameTypes'

export interface AssistantSocketFrame {
  type?: number | string
  /** `extra` is JSON text with the chunk's `sequenceNumber`, counted from 1. */
  data?: { content?: string | null; extra?: string | null } | null
}

const heartbeat = { type: 2 }
const heartbeatEvery = 15_000
const longestWait = 3000

export const sequenceNumberOf = ({ data }: AssistantSocketFrame) =>
  Number(parseJson<{ sequenceNumber?: number }>(data?.extra)?.sequenceNumber)

/** The assistant's WebSocket. It never reconnects by itself: `probe` opens it when it is needed. */
export function assistantChannel(onFrame: (frame: AssistantSocketFrame) => void, onLost: () => void) {
  let socket: WebSocket | undefined
  let heartbeatTimer: ReturnType<typeof setInterval> | undefined
  let lastBeat = 0
  let opening: Promise<void> | undefined
  let endOpening: (() => void) | undefined

  function send(frame: object) {
    if (socket?.readyState !== WebSocket.OPEN) return false
    socket.send(JSON.stringify(frame))
    return true
  }

  function beat() {
    // While the phone sleeps no heartbeat runs, and the connection may die without a word.
    if (socket && Date.now() - lastBeat > 2 * heartbeatEvery) lose()
    lastBeat = Date.now()
    return send(heartbeat)
  }

  function createSocket() {
    closeWebsocket()
    showLoading('连接中...', false)
    opening = new Promise((resolve) => {
      const limit = setTimeout(() => endOpening?.(), longestWait)
      endOpening = () => {
        clearTimeout(limit)
        opening = endOpening = undefined
        hideLoading()
        resolve()
      }
    })
    try {
      socket = new WebSocket(settings.socketApi)
    } catch {
      return lose()
    }
    socket.onopen = () => {
      send({ type: 1, data: getStorage('token') ?? '' })
      lastBeat = Date.now()
      heartbeatTimer = setInterval(beat, heartbeatEvery)
      endOpening?.()
    }
    socket.onmessage = ({ data }) => onFrame(parseJson(data) ?? {})
    socket.onclose = socket.onerror = lose
  }

  function lose() {
    closeWebsocket()
    onLost()
  }

  function closeWebsocket() {
    clearInterval(heartbeatTimer)
    endOpening?.()
    if (!socket) return
    socket.onopen = socket.onmessage = socket.onclose = socket.onerror = null
    socket.close()
    socket = undefined
  }

  /** Resolves when the channel is open, has failed, or has had a few seconds. */
  async function probe() {
    if (!opening && !beat()) createSocket()
    await opening
  }

  return { probe, closeWebsocket, isAlive: () => !!socket }
}
