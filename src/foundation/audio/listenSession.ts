/** Listening time of one recording, as reported to the server. */
interface ListenSession {
  listenSessionId: string
  listenSessionRecordingId: string
  listenSessionElapsedMilliseconds: number
  listenSessionLastTickAt: number
  listenSessionLastReportedSeconds: number
  listenSessionHistoryReported: boolean
}

interface ListenReport {
  id: string
  sessionId: string
  listenSeconds: number
  positionSeconds: number
}

/** Cap on the time counted between two ticks, since the phone may have slept. */
const longestGap = 5000
const reportEvery = 15

export const noSession = (): ListenSession => ({
  listenSessionId: '',
  listenSessionRecordingId: '',
  listenSessionElapsedMilliseconds: 0,
  listenSessionLastTickAt: 0,
  listenSessionLastReportedSeconds: 0,
  listenSessionHistoryReported: false,
})

export const newSession = (recordingId: string, now: number): ListenSession => ({
  ...noSession(),
  listenSessionId: now.toString(36) + Math.random().toString(36).slice(2, 12),
  listenSessionRecordingId: recordingId,
  listenSessionLastTickAt: now,
})

/** Counts the time since the last tick, when the recording was playing. */
export function tick(session: ListenSession, playing: boolean, now: number) {
  if (!session.listenSessionId || !session.listenSessionLastTickAt) return
  const gap = Math.min(Math.max(now - session.listenSessionLastTickAt, 0), longestGap)
  if (playing) session.listenSessionElapsedMilliseconds += gap
  session.listenSessionLastTickAt = now
}

/**
 * Returns the report that is due, if any, and marks it as sent. "start" creates the history entry, "step" is the
 * periodic report during playback, "rest" flushes the remaining whole seconds.
 */
export function takeReport(
  session: ListenSession,
  kind: 'start' | 'step' | 'rest',
  position: number,
): ListenReport | undefined {
  const { listenSessionId: sessionId, listenSessionRecordingId: id } = session
  if (!sessionId || !id) return
  const listenSeconds = Math.floor(session.listenSessionElapsedMilliseconds / 1000)
  const fresh = listenSeconds - session.listenSessionLastReportedSeconds
  const due =
    kind === 'start' ? !session.listenSessionHistoryReported : fresh >= (kind === 'rest' ? 1 : reportEvery)
  if (!due) return
  session.listenSessionHistoryReported = true
  session.listenSessionLastReportedSeconds = listenSeconds
  return {
    id,
    sessionId,
    listenSeconds,
    positionSeconds: kind === 'start' ? 0 : Math.max(0, Math.floor(position)),
  }
}
