import { ecb } from '@noble/ciphers/aes.js'

/** What a lock's maker has given it, and what a phone hears of it. */
export interface LockHardware {
  /** Of its model; the two speak differently. */
  name: 'OK-XG70' | 'OK-CT10N'
  /** "A4:C1:38:…" */
  address: string
  /** Six bytes, and the sixteen of the key, in decimal and joined by commas. */
  password: string
  key: string
  /** Percent. */
  battery: number
  /** The lattices behind its door. */
  lattices: string[]
  /** It lies right beside the phone. */
  near?: boolean
}

type Bytes = readonly number[]

/** How a model's messages begin, and where in a request its password and its token stand. */
interface Model {
  token: { asked: Bytes; answer: Bytes }
  open: { asked: Bytes; password: number; token: number; answer: Bytes }
  battery: { asked: Bytes; token: number; answer: Bytes }
}

const models: Record<LockHardware['name'], Model> = {
  'OK-XG70': {
    token: { asked: [0x06, 0x01, 0x01, 0x01], answer: [0x06, 0x02, 0x07] },
    open: { asked: [0x05, 0x01, 0x06], password: 3, token: 9, answer: [0x05, 0x02, 0x01] },
    battery: { asked: [0x02, 0x01, 0x01, 0x01], token: 4, answer: [0x02, 0x02, 0x01] },
  },
  'OK-CT10N': {
    token: { asked: [0x03, 0x00], answer: [0xfc, 0x00] },
    open: { asked: [0x20, 0x00], password: 2, token: 12, answer: [0xdf, 0x01] },
    battery: { asked: [0x11, 0x00], token: 12, answer: [0xee, 0x00] },
  },
}

const DONE = 0x00
const FAILED = 0x01

const bytesOf = (list: string) => Uint8Array.from(list.split(','), Number)

const isAt = (message: Uint8Array, place: number, part: ArrayLike<number>) =>
  Array.from(part).every((byte, index) => message[place + index] === byte)

/** The lock over one door, as its maker built it. It shares nothing with the app but the wire. */
export class Lock {
  open = false
  /** Something holds the door: the motor turns and it stays shut. */
  jammed = false
  private token?: Uint8Array

  constructor(public hardware: LockHardware) {}

  /** Its advertisement: the maker's number and the address. */
  get advertisement() {
    return Uint8Array.from(['4F', '4B', ...this.hardware.address.split(':')], (byte) => parseInt(byte, 16))
  }

  shut() {
    this.open = false
  }

  toggleJam() {
    this.jammed = !this.jammed
  }

  /** A token lasts as long as the connection. */
  hangUp() {
    this.token = undefined
  }

  /** Answers a block that a phone wrote, or stays silent. */
  hear(block: Uint8Array): Uint8Array | undefined {
    if (block.length !== 16) return
    const cipher = ecb(bytesOf(this.hardware.key), { disablePadding: true })
    const answer = this.answerTo(cipher.decrypt(block))
    if (!answer) return
    const reply = new Uint8Array(16)
    reply.set(answer)
    return cipher.encrypt(reply)
  }

  private answerTo(message: Uint8Array): Bytes | undefined {
    const { token, open, battery } = models[this.hardware.name]
    if (isAt(message, 0, token.asked)) {
      this.token = crypto.getRandomValues(new Uint8Array(4))
      return [...token.answer, ...this.token]
    }
    if (isAt(message, 0, open.asked)) {
      const trusted =
        this.knows(message, open.token) && isAt(message, open.password, bytesOf(this.hardware.password))
      if (trusted && !this.jammed) this.open = true
      return [...open.answer, trusted && !this.jammed ? DONE : FAILED]
    }
    if (isAt(message, 0, battery.asked) && this.knows(message, battery.token))
      return [...battery.answer, this.hardware.battery]
  }

  private knows(message: Uint8Array, place: number) {
    return !!this.token && isAt(message, place, this.token)
  }
}
