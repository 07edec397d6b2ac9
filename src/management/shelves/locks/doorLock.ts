import { closeLock } from '@/loans/shared/lock/bluetoothProtocol'
import { findLock, obstacleText } from '@/loans/shared/lock/exchange'
import { commandFrame, hexOfList, tokenRequests } from '@/loans/shared/lock/frames'
import { LockFailure } from '@/loans/shared/lock/lockFailure'
import { lockLine } from '@/loans/shared/lock/lockLine'
import { patienceOf } from '@/loans/shared/lock/patience'
import { bluetooth, closeBluetooth } from '@/phone/bluetooth'

export const doorOpened = '0000'
const doorFailed = '0001'

interface DoorAction {
  mac: string
  /** Password and key of the frames, as the lock's record holds them. */
  pwd: string
  secret: string
  /** 21 opens the door. */
  action: '21'
  params: ''
  signal: AbortSignal
  /** Called once, unless the signal is aborted. */
  callBack: (result: { code: string; msg: string }) => void
}

async function open({ mac, pwd, secret, signal }: DoorAction) {
  const patience = patienceOf(signal)
  const radio = await bluetooth()
  if (!(await radio.open())) return { code: doorFailed, msg: obstacleText(radio) }
  const lock = await findLock(radio, mac, patience)
  const line = lockLine(radio, { ...lock, key: hexOfList(secret) }, patience)
  await line.connect()
  const { token } = await line.ask(tokenRequests[lock.flavour], 'token')
  const { opened } = await line.ask(commandFrame(lock.flavour, 'open', hexOfList(pwd), token), 'opened')
  if (!opened) throw new LockFailure('refused')
  return { code: doorOpened, msg: '' }
}

/** Talks to the lock on a pavilion's own door. Unlike the cabinets' protocol it shows nothing by itself. */
export async function bleAction(action: DoorAction) {
  await closeLock()
  const result = await open(action).catch((error: unknown) => ({
    code: doorFailed,
    msg: (error instanceof LockFailure ? error : new LockFailure('refused')).message,
  }))
  if (action.signal.aborted) return
  await closeBluetooth()
  action.callBack(result)
}
