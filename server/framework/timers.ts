/** What happens without a request: an order lapses, a code expires. */
export class Timers {
  private readonly pending = new Map<NodeJS.Timeout, { seconds: number; run: () => void }>()

  constructor(private readonly onError: (error: unknown) => void) {}

  /** Runs `act` later, unless the records are made anew first. It must check that its order is still as it was. */
  after(seconds: number, act: () => void) {
    const run = () => {
      clearTimeout(timer)
      this.pending.delete(timer)
      try {
        act()
      } catch (error) {
        this.onError(error)
      }
    }
    const timer = setTimeout(run, seconds * 1000).unref()
    this.pending.set(timer, { seconds, run })
  }

  /** For tests: does at once what was put off by up to so many seconds. */
  skip(seconds: number) {
    for (const waiting of [...this.pending.values()]) if (waiting.seconds <= seconds) waiting.run()
  }

  clear() {
    for (const timer of this.pending.keys()) clearTimeout(timer)
    this.pending.clear()
  }
}
