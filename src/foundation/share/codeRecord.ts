import { showToast } from '@/runtime/overlays'
import { getData, isAnswered, success, type Reply } from '../request'

/**
 * What a code was made for, by the id in it: empty when the code has expired, nothing when that can't be told now. The
 * record comes without an envelope, so an envelope is a refusal, which says nothing about the code.
 */
export async function codeRecord<T extends object>(dataId: string): Promise<Partial<T> | undefined> {
  const reply = await getData('/client/WechatApplet/getShareQRCodeDate', { dataId })
  if (!isAnswered(reply)) return
  if (!reply.resultCode || success(reply)) return reply as Reply & Partial<T>
  showToast(reply.resultDes ?? '', { duration: 2000 })
}
