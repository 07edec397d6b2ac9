// In place of the camera cloud, and the live view. Any nine letters and digits are a camera; one ending in 0 is offline.
import { newId } from '../framework/ids'
import { records, type Db } from '../framework/records'
import { bare, bytes, get, post, type Answer, type Call } from '../framework/routes'

declare module '../framework/records' {
  interface Db {
    cameraCloud: { tokens: Set<string>; cameras: Map<string, Camera> }
  }
}

/** `status`, `defence` and `isEncrypt` are 1 for yes and 0 for no: online, armed, encrypted. */
interface Camera {
  status: number
  defence: number
  isEncrypt: number
  /**
   * Not part of the `info` answer; it shows only in the live view, which turns the picture by 180
   * degrees.
   */
  flipped: boolean
}

records('cameraCloud', () => ({ tokens: new Set(), cameras: new Map() }))

function cameraOf({ cameraCloud: { cameras } }: Db, serial: string) {
  // A camera is made when it is first mentioned, and the `has` test keeps later calls from undoing
  // its settings. FA2046811 starts online and FA2046810 offline. A serial of another form is not
  // added, so the lookup gives undefined.
  if (/^[A-Z\d]{9}$/i.test(serial) && !cameras.has(serial))
    cameras.set(serial, { status: serial.endsWith('0') ? 0 : 1, defence: 1, isEncrypt: 0, flipped: false })
  return cameras.get(serial)
}

/**
 * Failures in this file use the same shape with another code and go out as ordinary answers, not
 * through `refuse`.
 */
const done = (data?: unknown) => bare({ code: '200', msg: '操作成功!', data })

/** The cloud is reached through our own server, which lets only keepers through. */
const relay = (path: string, answer: (call: Call) => Answer) =>
  post(`/api/lapp/${path}`, (call) =>
    call.visitor?.keeps.length ? answer(call) : bare({ code: '403', msg: '没有监控权限' }),
  )

relay('token/get', ({ db }) => {
  const accessToken = newId('at.')
  // Device operations accept only tokens remembered here, so a client has to call `token/get`
  // first.
  db.cameraCloud.tokens.add(accessToken)
  // The time is in seconds: 7 * 24 * 3600 = 604800, or seven days.
  return done({ accessToken, expireTime: 7 * 24 * 3600 })
})

/** `change` is what an operation does to a camera that is online. */
function operation(path: string, change?: (camera: Camera, fields: Call['fields']) => unknown) {
  relay(`device/${path}`, ({ db, fields }) => {
    // Tested before `cameraOf`, so a call without a known token doesn't add a camera.
    if (!db.cameraCloud.tokens.has(fields.accessToken))
      return bare({ code: '10002', msg: 'accessToken过期或异常' })
    const camera = cameraOf(db, fields.deviceSerial)
    if (!camera) return bare({ code: '404', msg: '设备不存在' })
    // Without a `change` the operation is a query. It is answered before the online test, so an
    // offline camera still reports its status, while changing it gives 503.
    if (!change) return done({ status: camera.status, defence: camera.defence, isEncrypt: camera.isEncrypt })
    if (!camera.status) return bare({ code: '503', msg: '设备不在线' })
    change(camera, fields)
    return done()
  })
}

operation('info')
// The field comes as text and is stored as a number, like the other flags.
operation('defence/set', (camera, { isDefence }) => (camera.defence = Number(isDefence)))
operation('encrypt/on', (camera) => (camera.isEncrypt = 1))
operation('encrypt/off', (camera) => (camera.isEncrypt = 0))
// Each call turns the picture over, so a second one puts it back.
operation('ptz/mirror', (camera) => (camera.flipped = !camera.flipped))

/**
 * The back button posts a message to the parent window, so the page is meant to sit in a frame.
 * `view` is inserted as markup. Only the online view has a `time` element, which is why the script
 * tests `clock` before writing to it.
 */
const liveView = (view: string) => `<!doctype html>
<meta charset="utf-8"><meta name="viewport" content="width=device-width, initial-scale=1"><title>实时监控</title>
<style>
  body { margin: 0; height: 100vh; display: grid; align-content: center; background: #000; color: #fff; font: 15px sans-serif }
  button { position: fixed; top: 0; left: 0; padding: 14px 16px; border: 0; background: none; color: inherit; font: inherit }
  figure { position: relative; margin: 0; text-align: center }
  img { display: block; width: 100% }
  figcaption { display: flex; justify-content: space-between; padding: 10px 16px; font-size: 13px }
</style>
<button onclick="parent.postMessage({ action: 'back' }, '*')">‹ 返回</button>
<figure>${view}</figure>
<script>
  const clock = document.querySelector('time')
  const tick = () => clock && (clock.textContent = new Date().toLocaleString('zh-CN'))
  tick()
  setInterval(tick, 1000)
</script>`

get('/monitoring/indexApp.html', ({ db, fields: { deviceSerial } }) => {
  const bound = db.cameraInfos.find(({ storageSerialNumber }) => storageSerialNumber === deviceSerial)
  const camera = cameraOf(db, deviceSerial)
  // The picture needs both a pavilion the camera is bound to and a camera that is online.
  // FA2046810 is bound in the starting records but ends in 0, so its page shows the offline text.
  const view =
    bound && camera?.status
      ? `<img alt="监控画面" src="/sso/image/download?imageId=pavilion-${bound.warehouseCode}-1" style="rotate: ${camera.flipped ? 180 : 0}deg">
         <figcaption><span>● ${deviceSerial}</span><time></time></figcaption>`
      : '设备不在线'
  // The content type is given so that the browser shows the text as a page.
  return bytes(liveView(view), 'text/html; charset=utf-8')
})
