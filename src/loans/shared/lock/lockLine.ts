import { ConnectionLost, type Bluetooth, type Characteristic, type ValuePlace } from '@/phone/bluetooth'
import { systemInfo } from '@/phone/system'
import { decrypt, encrypt, readReply, type Flavour, type LockReply } from './frames'
import { failAs, LockFailure } from './lockFailure'
import type { Patience } from './patience'

const lockService = /FEE7|697A/i
const replyLimit = 10_000

interface FoundLock {
  deviceId: string
  flavour: Flavour
  /** Of the frames, in hexadecimal digits. */
  key: string
}

/** The connection dropped while a reply was awaited, as opposed to a write that found none. */
class HungUp extends ConnectionLost {}

/** The connection to one lock: finds its characteristics, encrypts frames and decrypts replies. */
export function lockLine(radio: Bluetooth, { deviceId, flavour, key }: FoundLock, patience: Patience) {
  const isAndroid = systemInfo().platform === 'android'
  const pause = patience.pause
  let writes: ValuePlace
  let hear: ((reply: LockReply) => void) | undefined
  let hangUp: (() => void) | undefined

  /** `after` is the loss that makes this a reconnection. */
  async function connect(after?: ConnectionLost) {
    const retriesWrite = after && !(after instanceof HungUp)
    await radio.connect(deviceId, () => hangUp?.()).catch(failAs(retriesWrite ? 'reconnect' : 'connect'))
    const places = await findPlaces()
    writes = places.writes
    const listening = radio.listen(places.replies, (value) => {
      const reply = readReply(flavour, decrypt(value, key))
      if (reply) hear?.(reply)
    })
    await listening.catch(failAs('notifications'))
    await pause(400)
  }

  async function placesIn(service: string) {
    const all = await radio.characteristics(deviceId, service)
    const first = (fits: (one: Characteristic) => boolean) => {
      const characteristic = all.find(fits)?.uuid
      return characteristic && { deviceId, service, characteristic }
    }
    return { count: all.length, writes: first(({ write }) => write), replies: first(({ notify }) => notify) }
  }

  async function findPlaces(): Promise<{ writes: ValuePlace; replies: ValuePlace }> {
    // Right after connecting, a lock reports only some of its services.
    await pause(isAndroid ? 800 : 500)
    const services = await radio.services(deviceId).catch(failAs('services'))
    const service = services.find((uuid) => lockService.test(uuid)) ?? failAs('noService')()
    await pause(isAndroid ? 1000 : 500)
    const found = await placesIn(service).catch(failAs('characteristics'))
    if (!found.writes) {
      if (!isAndroid || found.count !== 1) throw new LockFailure('unsupported')
      for (const other of await radio.services(deviceId).catch(failAs('unsupported'))) {
        await pause(200)
        const more = await placesIn(other).catch(() => undefined)
        found.writes ??= more?.writes
        found.replies ??= more?.replies
      }
    }
    if (!found.writes) throw new LockFailure('noWrites')
    if (!found.replies) throw new LockFailure('refused')
    return { writes: found.writes, replies: found.replies }
  }

  async function send(frame: string) {
    await radio.write(writes, encrypt(frame, key)).catch((error: Error) => {
      throw error instanceof ConnectionLost ? error : new LockFailure('write')
    })
  }

  /** Sends a frame and waits for the reply that has the given field. */
  async function ask<Field extends string>(frame: string, field: Field) {
    type Answer = Extract<LockReply, Record<Field, unknown>>
    // Listen first: the notification can arrive before the write is acknowledged.
    const reply = patience.waitFor<Answer>((resolve, reject) => {
      hear = (heard) => field in heard && resolve(heard as Answer)
      hangUp = () => reject(new HungUp())
    })
    try {
      await Promise.race([send(frame), reply])
      return await patience.within(replyLimit, reply, failAs('noReply'))
    } finally {
      hear = hangUp = undefined
    }
  }

  return { connect, send, ask }
}
