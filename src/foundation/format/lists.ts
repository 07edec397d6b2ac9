/** The elements of a list under the value that each has for a key; of equal values the last counts. */
export const dealData = <T extends object>(list: readonly T[], key: keyof T): Record<string, T> =>
  Object.fromEntries(list.map((element) => [String(element[key]), element]))
