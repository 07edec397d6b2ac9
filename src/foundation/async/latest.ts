/**
 * Guards against out-of-order responses: a call resolves with its result, or with undefined if a newer call was made
 * meanwhile.
 */
export function latest() {
  let last = 0
  const take = async <T>(answer: Promise<T>): Promise<T | undefined> => {
    const own = ++last
    const value = await answer
    return own === last ? value : undefined
  }
  /** Discards every pending result. */
  const drop = () => void last++
  return Object.assign(take, { drop })
}
