/**
 * Keeps only the newest of answers that can overtake each other: a call resolves with its answer, or with
 * nothing when a later call was made meanwhile.
 */
export function latest() {
  let last = 0
  const take = async <T>(answer: Promise<T>): Promise<T | undefined> => {
    const own = ++last
    const value = await answer
    return own === last ? value : undefined
  }
  /** Drops what is still on its way. */
  const drop = () => void last++
  return Object.assign(take, { drop })
}
