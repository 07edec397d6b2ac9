import { randomUUID } from 'node:crypto'
import { records, type Db } from '../framework/records'
import { bare, bytes, get, post, refuse, type Call } from '../framework/routes'
import { qrCode } from '../pictures/qrCode'
import type { User } from '../records/users'

declare module '../framework/records' {
  interface Db {
    savedCodes: SavedCode[]
  }
}

/**
 * The code of a mini-program page, with the page's address as its text. The real ones are round and cards clip them
 * to a circle, which the wide border lets this one survive.
 */
const pageCode = ({ fields: { page, scene } }: Call) =>
  bytes(qrCode(`${page}?scene=${encodeURIComponent(scene)}`, 10, 9), 'image/png')

get('/client/WechatApplet/getShareQRCode', pageCode)
get('/client/applet/WechatApplet/getShareQRCode', pageCode)

interface SavedCode {
  id: string
  /** What was saved with it: `params` or `dataJson`, or the order that a keeper's scan settles. */
  data: Record<string, unknown>
  until: number
  used: boolean
}

records('savedCodes', () => [])

const save =
  (minutes: number) =>
  ({ db, body }: Call<Record<string, unknown>>) => {
    const id = randomUUID().replaceAll('-', '')
    db.savedCodes.push({ id, data: body, until: Date.now() + minutes * 60_000, used: false })
    return id
  }

const month = 30 * 24 * 60
post('/client/WechatApplet/saveShareQRCodeDate', save(5))
post('/client/WechatApplet/saveShareQRCodeDateLongDay', save(month))
post('/client/applet/WechatApplet/saveShareQRCodeDateLongDay', save(month))

const live = (db: Db, id: string) => db.savedCodes.find((code) => code.id === id && code.until > Date.now())

/** Bare: what was saved, or an empty text when the code is no longer valid. */
get('/client/WechatApplet/getShareQRCodeDate', ({ db, fields }) => bare(live(db, fields.dataId)?.data ?? ''))

get('/client/WechatApplet/checkVerify', ({ db, fields }) => {
  const code = live(db, fields.dataId) ?? refuse('二维码已失效', '103020')
  refuse(code.used ? '已核销' : '待核销', code.used ? '103022' : '103021')
})

type WriteOff = (db: Db, keeper: User, orderId: string, data: Record<string, unknown>) => void
const writeOffs = new Map<string, WriteOff>()

/**
 * What a keeper's scan does to an order of a kind, see `writeOffKinds`. It refuses a keeper of another pavilion, see
 * `keeperOf`.
 */
export function onWriteOff(orderType: number, act: WriteOff) {
  if (writeOffs.has(String(orderType))) throw new Error(`order type ${orderType} is written off twice`)
  writeOffs.set(String(orderType), act)
}

/** Whether a keeper has scanned an order's code for this step, see `writeOffKinds` and `writeOffSteps`. */
export const wasScanned = (db: Db, code: { orderId: string; orderType: number; orderFetchType: number }) =>
  db.savedCodes.some(
    ({ used, data }) =>
      used && Object.entries(code).every(([name, value]) => String(data[name]) === String(value)),
  )

get('/client/WechatApplet/updateVerifyFinish', ({ db, user, fields }) => {
  const code = live(db, fields.dataId)
  const act = writeOffs.get(String(code?.data.orderType))
  if (!code || code.used || !act) refuse('无效二维码')
  const orderId = String(code.data.orderId)
  act(db, user, orderId, code.data)
  code.used = true
  return { orderId, orderType: code.data.orderType }
})
