/** Indexes a list by one of its fields; for duplicate keys the last element wins. */
export const dealData = <T extends object>(
  list: readonly T[] | null | undefined,
  key: keyof T,
): Record<string, T> => Object.fromEntries((list ?? []).map((element) => [String(element[key]), element]))
