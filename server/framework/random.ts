/** Dice that fall the same way at every start: `randomOf('titles')` always gives the same row of numbers. */
export interface Random {
  (): number
  /** A whole number from `least` to `most`, both included. */
  int(least: number, most: number): number
  chance(share: number): boolean
  pick<Item>(items: readonly Item[]): Item
  /** `count` different items in a mixed order. */
  some<Item>(items: readonly Item[], count: number): Item[]
  /** Text of `length` hexadecimal digits. */
  hex(length: number): string
}

export function randomOf(name: string): Random {
  let state = hash(name)
  const random = (() => {
    state = (state + 0x6d2b79f5) | 0
    let mixed = Math.imul(state ^ (state >>> 15), 1 | state)
    mixed = (mixed + Math.imul(mixed ^ (mixed >>> 7), 61 | mixed)) ^ mixed
    return ((mixed ^ (mixed >>> 14)) >>> 0) / 2 ** 32
  }) as Random
  random.int = (least, most) => least + Math.floor(random() * (most - least + 1))
  random.chance = (share) => random() < share
  random.pick = (items) => items[Math.floor(random() * items.length)]!
  random.some = (items, count) => {
    const left = [...items]
    return Array.from(
      { length: Math.min(count, left.length) },
      () => left.splice(random.int(0, left.length - 1), 1)[0]!,
    )
  }
  random.hex = (length) => {
    let text = ''
    while (text.length < length) text += '0123456789abcdef'[Math.floor(random() * 16)]
    return text
  }
  return random
}

export function hash(text: string) {
  let value = 0x811c9dc5
  for (const letter of text) value = Math.imul(value ^ letter.codePointAt(0)!, 0x01000193)
  return value >>> 0
}
