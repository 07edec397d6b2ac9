/** Indexes a list by one of its fields; for duplicate keys the last element wins. */
export const dealData = <T extends object>(
  list: readonly T[] | null | undefined,
  key: keyof T,
): Record<string, T> => Object.fromEntries((list ?? []).map((element) => [String(element[key]), element]))

/** Fisher–Yates, on a copy. */
export function shuffled<T>(rows: readonly T[]) {
  const mixed = [...rows]
  for (let at = mixed.length - 1; at > 0; at--) {
    const other = Math.floor(Math.random() * (at + 1))
    ;[mixed[at], mixed[other]] = [mixed[other]!, mixed[at]!]
  }
  return mixed
}
