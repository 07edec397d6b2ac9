// Which camera watches which pavilion.
import type { CameraInfo } from '@/management/cameras/cameraInfo'
import { newId } from '../framework/ids'
import { records } from '../framework/records'
import { get, paged, post, refuse, remove } from '../framework/routes'
import { keeperOf, needKeeper } from './keepers'

declare module '../framework/records' {
  interface Db {
    cameraInfos: CameraInfo[]
  }
}

// The third serial ends in 0 and is therefore offline in the camera cloud, which gives the list
// both kinds. The ids are drawn from the `random` passed in.
records('cameraInfos', (_db, random) =>
  ['FA2046811', 'FA2046812', 'FA2046810'].map((storageSerialNumber) => ({
    id: newId('CA', random),
    warehouseCode: '001',
    storageSerialNumber,
    verificationCode: 'ABCDEF',
  })),
)

get('/client/applet/cameraInfo/query', ({ db, user, fields }) => {
  const { warehouseCode } = keeperOf(db, user, fields.warehouseCode)
  // Only id and serial number are listed; the verification code stays on the server.
  const rows = db.cameraInfos
    .filter((camera) => camera.warehouseCode === warehouseCode)
    .map(({ id, storageSerialNumber }) => ({ id, storageSerialNumber }))
  return paged(rows, fields)
})

post('/client/applet/cameraInfo/add', ({ db, user, fields }) => {
  const { warehouseCode } = keeperOf(db, user, fields.warehouseCode)
  const { storageSerialNumber, verificationCode } = fields
  if (!storageSerialNumber || !verificationCode) refuse('设备序列号和验证码不能为空')
  // Looks through the cameras of all pavilions, because the live view finds the pavilion by serial
  // number alone.
  if (db.cameraInfos.some((camera) => camera.storageSerialNumber === storageSerialNumber))
    refuse('该设备已被添加')
  // Added at the front, so the newest camera is listed first.
  db.cameraInfos.unshift({ id: newId('CA'), warehouseCode, storageSerialNumber, verificationCode })
})

post('/client/applet/cameraInfo/delete', ({ db, user, fields }) => {
  needKeeper(user)
  const camera = db.cameraInfos.find(({ id }) => id === fields.id) ?? refuse('监控不存在')
  // The pavilion comes from the stored camera, as the request names only the id.
  keeperOf(db, user, camera.warehouseCode)
  remove(db.cameraInfos, camera)
})
