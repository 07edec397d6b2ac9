/** Waits that reject as soon as the signal is aborted. */
export function patienceOf(signal: AbortSignal) {
  function waitFor<T>(start: (resolve: (value: T) => void, reject: (error: Error) => void) => void) {
    const waiting = new Promise<T>((resolve, reject) => {
      const giveUp = () => reject(signal.reason as Error)
      if (signal.aborted) return giveUp()
      signal.addEventListener('abort', giveUp, { once: true })
      start(resolve, reject)
    })
    // An abandoned wait must not raise an unhandled rejection.
    waiting.catch(() => undefined)
    return waiting
  }

  const pause = (milliseconds: number) => waitFor<void>((resolve) => setTimeout(resolve, milliseconds))

  /** The value, or the result of `late` after a timeout. */
  async function within<T>(milliseconds: number, value: Promise<T>, late: () => T) {
    let timer: ReturnType<typeof setTimeout> | undefined
    const limit = new Promise<'late'>((resolve) => (timer = setTimeout(resolve, milliseconds, 'late')))
    try {
      const first = await Promise.race([value.then((came) => ({ came })), limit])
      return first === 'late' ? late() : first.came
    } finally {
      clearTimeout(timer)
    }
  }

  return { waitFor, pause, within }
}

export type Patience = ReturnType<typeof patienceOf>
