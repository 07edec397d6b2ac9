import { getData, postJson, type Rows } from '@/foundation/request'
import { settings } from '@/foundation/settings'

/** A camera that is bound to a pavilion. */
export interface CameraInfo {
  id: string
  warehouseCode: string
  /** The camera cloud's `deviceSerial`. */
  storageSerialNumber: string
  verificationCode: string
}

export type ListedCamera = Pick<CameraInfo, 'id' | 'storageSerialNumber'>

export const queryCameras = (warehouseCode: string | undefined, pageNum: number, pageSize: number) =>
  getData<Rows<ListedCamera>>('/client/applet/cameraInfo/query', { warehouseCode, pageSize, pageNum })

export const addCamera = (camera: Omit<CameraInfo, 'id'>) => postJson('/client/applet/cameraInfo/add', camera)

export const deleteCamera = (id: string) => postJson('/client/applet/cameraInfo/delete', { id })

/** Cuts the QR text on a camera at its fixed places. Each part may end in a line break, which is trimmed later. */
export function readCameraCode(text: string) {
  const start = text.includes(settings.cameraMakerAddress) ? 13 : 3
  return { deviceSerial: text.slice(start, start + 10), verificationCode: text.slice(start + 10, start + 17) }
}
