import { pickPictures } from '@/foundation/device/pickPictures'
import { success, type Fields } from '@/foundation/request'
import { uploadAsUser } from '@/foundation/request/uploads'
import { showModal } from '@/runtime/overlays'
import { directRequest, refusalOf } from '../directRequest'

/** A call of the operators' API. Resolves with `data`; rejects with an error whose message can be shown. */
export const request = <T>(path: string, data: Fields = {}, method: 'GET' | 'POST' = 'GET') =>
  directRequest<T>(`/client${path}`, data, { method, operator: true })

/** Staff, settings and applications of a pavilion. */
export const warehouseAccess = {
  get: <T>(operation: string, data?: Fields) => request<T>(`/applet/warehouseAccess/${operation}`, data),
  post: (operation: string, data: Fields) => request(`/applet/warehouseAccess/${operation}`, data, 'POST'),
}

export const confirm = (content: string) => showModal({ title: '提示', content }).catch(() => false)

const largestImage = 5 * 2 ** 20

/** Picks and uploads one picture. Resolves with its id, or with nothing when the user picked none. */
export async function uploadImage() {
  const onFail = () => {
    throw new Error('无法选择图片')
  }
  const [file] = await pickPictures({ onFail }).catch(onFail)
  if (!file) return
  if (file.size > largestImage) throw new Error('图片不能超过 5MB')
  const reply = await uploadAsUser(file.path)
  if (!reply) throw new Error('图片上传失败，请重试')
  const imageId = reply.data?.imageId
  if (success(reply) && imageId) return imageId
  throw refusalOf(reply, '图片上传失败')
}
