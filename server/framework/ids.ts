import { randomUUID } from 'node:crypto'
import type { Random } from './random'

/**
 * An id of the form "BJ" + UUID. A code that holds "000" names a copy and no title, so the UUID never does.
 */
export function newId(prefix: string, random?: Random): string {
  const digits = random ? random.hex(32) : randomUUID().replaceAll('-', '')
  const uuid = digits.replace(/(.{8})(.{4})(.{4})(.{4})(.{12})/, '$1-$2-$3-$4-$5')
  return digits.includes('000') ? newId(prefix, random) : prefix + uuid
}

/** Order numbers as people read them: the day and a running number. */
export function orderNumber(random?: Random) {
  const day = new Date().toISOString().slice(2, 10).replaceAll('-', '')
  const rest = random ? random.int(0, 99999999) : Math.floor(Math.random() * 99999999)
  return day + String(rest).padStart(8, '0')
}
