// The filters of a list request. One that wasn't sent lets everything pass.

export const fits = (asked: string, value: unknown) => !asked || asked === String(value)

/** For a filter that names several values, with commas between them. */
export const isAmong = (asked: string | undefined, value: unknown) =>
  !asked || asked.split(',').includes(String(value))

export const within = (value: number, low = '', high = '') =>
  (!low || value >= Number(low)) && (!high || value <= Number(high))
