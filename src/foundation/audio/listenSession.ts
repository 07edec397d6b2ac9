/** How long a recording has been listened to, as the server hears of it. */
export interface ListenSession {
  listenSessionId: string
  listenSessionRecordingId: string
  listenSessionElapsedMilliseconds: number
  listenSessionLastTickAt: number
  listenSessionLastReportedSeconds: number
  listenSessionHistoryReported: boolean
}

export interface ListenReport {
  id: string
  sessionId: string
  listenSeconds: number
  positionSeconds: number
}

/** Between two ticks the phone may have slept: no more than this counts as listened. */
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
 * The report that is due now, if any; it counts as sent. "start" opens the history, "step" comes with the playing,
 * "rest" takes along whatever whole seconds are new.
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
