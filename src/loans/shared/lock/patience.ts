/** Waits that all end, by rejecting, as soon as the work they belong to is given up. */
export function patienceOf(signal: AbortSignal) {
  function waitFor<T>(start: (resolve: (value: T) => void, reject: (error: Error) => void) => void) {
    const waiting = new Promise<T>((resolve, reject) => {
      const giveUp = () => reject(signal.reason as Error)
      if (signal.aborted) return giveUp()
      signal.addEventListener('abort', giveUp, { once: true })
      start(resolve, reject)
    })
    // Whoever stopped listening needs no answer.
    waiting.catch(() => undefined)
    return waiting
  }

  const pause = (milliseconds: number) => waitFor<void>((resolve) => setTimeout(resolve, milliseconds))

  /** The value if it comes in time, else what `late` makes of it. */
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
