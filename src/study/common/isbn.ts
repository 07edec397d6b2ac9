export const normalizeIsbn = (value: unknown) =>
  String(value ?? '')
    .trim()
    .replace(/^ISBN(-1[03])?\s*[:：]?/i, '')
    .replace(/[\s-]/g, '')
    .toUpperCase()

const weightedSum = (isbn: string, weight: (place: number) => number) =>
  [...isbn].reduce((sum, digit, place) => sum + (digit === 'X' ? 10 : Number(digit)) * weight(place), 0)

/** An ISBN-13 or ISBN-10 with the right check digit. */
export function isValidIsbn(value: unknown) {
  const isbn = normalizeIsbn(value)
  if (/^97[89]\d{10}$/.test(isbn)) return weightedSum(isbn, (place) => (place % 2 ? 3 : 1)) % 10 === 0
  return /^\d{9}[\dX]$/.test(isbn) && weightedSum(isbn, (place) => 10 - place) % 11 === 0
}
