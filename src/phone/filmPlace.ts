/** Phones write it with decimals: "+36.6615+117.0145/", an iPhone also with the height. */
const place = /[+-]\d+\.\d+[+-]\d+\.\d+([+-]\d+\.\d+)?/g

/**
 * A film (MP4 or MOV) that doesn't tell where it was taken. Zeros take the place of the digits, so that nothing in it
 * moves, and only what describes the film is read into memory.
 */
export async function withoutPlace(film: Blob): Promise<Blob> {
  const { start, end } = await description(film)
  const bytes = new Uint8Array(await film.slice(start, end).arrayBuffer())
  // One character for each byte.
  const text = new TextDecoder('latin1').decode(bytes)
  for (const { 0: found, index } of text.matchAll(place))
    bytes.set(new TextEncoder().encode(found.replace(/\d/g, '0')), index)
  return new Blob([film.slice(0, start), bytes, film.slice(end)], { type: film.type })
}

/** "moov": the box that describes the film; the pictures are in others. */
const descriptionName = 0x6d6f6f76

/** A film is a row of boxes, which begin with their size and name. */
async function description(film: Blob) {
  for (let start = 0; start + 16 <= film.size;) {
    const head = new DataView(await film.slice(start, start + 16).arrayBuffer())
    // 1 means that the size follows in 64 bits, 0 that the box is the last.
    const short = head.getUint32(0)
    const size = short === 1 ? Number(head.getBigUint64(8)) : short || film.size
    if (head.getUint32(4) === descriptionName) return { start, end: start + size }
    // Another kind of film has no such boxes.
    if (size < 8) break
    start += size
  }
  return { start: film.size, end: film.size }
}
