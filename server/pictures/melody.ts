/*
 * Composes a tune of 48 beats and repeats it in a 16-bit mono WAV file for the length asked for.
 * Notes are added into one shared loop of floats by pluck, and the finished sum is converted to
 * samples once.
 */
import { randomOf } from '../framework/random'

const rate = 11025
const beat = 0.62
const beats = 48

/** Soft plucked notes of a pentatonic scale as a WAV file of so many seconds; every name has its own tune. */
export function melody(name: string, seconds: number) {
  const random = randomOf(name)
  const root = random.pick([196, 220, 246.9, 174.6])
  const steps = [0, 2, 4, 7, 9, 12, 14, 16]
  // 48 beats of 0.62 seconds make 29.76 seconds, or 328,104 samples.
  const loop = new Float32Array(Math.round(rate * beat * beats))

  let step = 2
  for (let at = 0; at < beats; at++) {
    if (at % 8 === 0) pluck(at, root / 2, 0.16, 3.6)
    if (at % 8 === 4) pluck(at, (root / 2) * 1.5, 0.1, 3)
    // The tune wanders by at most two places in the scale and stops at its ends.
    step = Math.min(steps.length - 1, Math.max(0, step + random.int(-2, 2)))
    if (random.chance(0.72)) pluck(at, root * 2 ** (steps[step]! / 12), 0.15, 2.2)
  }

  /** Tails run over the end into the beginning, so that the loop has no seam. */
  function pluck(at: number, pitch: number, loudness: number, length: number) {
    const start = Math.round(at * beat * rate)
    const count = Math.round(length * rate)
    for (let sample = 0; sample < count; sample++) {
      const time = sample / rate
      const swell = Math.min(1, time / 0.012) * Math.exp(-time * 1.9) * Math.min(1, (count - sample) / 800)
      const phase = 2 * Math.PI * pitch * time
      // A note started near the end carries on at the beginning of the loop.
      const place = (start + sample) % loop.length
      loop[place] =
        loop[place]! + loudness * swell * (Math.sin(phase) + 0.28 * Math.sin(2 * phase) * Math.exp(-time * 3))
    }
  }

  const length = Math.round(seconds * rate)
  const file = Buffer.alloc(44 + length * 2)
  file.write('RIFF')
  file.writeUInt32LE(36 + length * 2, 4)
  file.write('WAVEfmt ', 8)
  file.writeUInt32LE(16, 16)
  file.writeUInt16LE(1, 20)
  file.writeUInt16LE(1, 22)
  file.writeUInt32LE(rate, 24)
  file.writeUInt32LE(rate * 2, 28)
  file.writeUInt16LE(2, 32)
  file.writeUInt16LE(16, 34)
  file.write('data', 36)
  file.writeUInt32LE(length * 2, 40)
  const tune = new Int16Array(loop.length)
  // Notes overlap and can add up beyond 1; unclamped values would wrap around in 16 bits.
  loop.forEach((value, place) => (tune[place] = Math.max(-1, Math.min(1, value)) * 32767))
  const bytes = Buffer.from(tune.buffer)
  // The last copy is cut off where the file ends.
  for (let place = 44; place < file.length; place += bytes.length) bytes.copy(file, place)
  return file
}
