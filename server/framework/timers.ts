/** What happens without a request: an order lapses, a code expires. */
export class Timers {
  private readonly pending = new Set<NodeJS.Timeout>()

  constructor(private readonly onError: (error: unknown) => void) {}

  /** Runs `act` later, unless the records are made anew first. It must check that its order is still as it was. */
  after(seconds: number, act: () => void) {
    const timer = setTimeout(() => {
      this.pending.delete(timer)
      try {
        act()
      } catch (error) {
        this.onError(error)
      }
    }, seconds * 1000).unref()
    this.pending.add(timer)
  }

  clear() {
    for (const timer of this.pending) clearTimeout(timer)
    this.pending.clear()
  }
}
