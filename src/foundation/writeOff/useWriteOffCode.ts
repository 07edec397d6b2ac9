import { ref } from 'vue'
import { dataAddress } from '../format/images'
import { latest } from '../async/latest'
import { get, getBase64, postJson, success } from '../request'
import { every } from '@/runtime/pages'

/** For what a keeper scans a code. */
export interface WriteOff {
  orderId: string
  /** 1 a loan, 2 a purchase of used copies */
  orderType: number
  /** 1 books are taken, 2 they are brought back */
  orderFetchType: 1 | 2
  /** Of a return. */
  returnWarehouseCode?: string
}

const waiting = '103021'
const scanned = '103022'

/**
 * The one-time code that a pavilion's keeper scans. While the page is in sight the server is asked every second what
 * has become of it.
 */
export function useWriteOffCode(done?: () => unknown) {
  const writeOffCodeUrl = ref('')
  /** Can't be scanned any more, or was never made. */
  const lapsed = ref(false)
  /** Empty until something is known, 0 the code waits to be scanned, 1 it was */
  const verifyStatus = ref<'' | 0 | 1>('')
  const newest = latest()
  let writeOff: WriteOff | undefined
  let encryptionData = ''
  let asking = false

  /** Makes a code in the place of the one before. */
  async function makeCode(wanted = writeOff) {
    if (!wanted) return
    writeOff = wanted
    encryptionData = ''
    const code = await newest(draw(wanted))
    if (!code) return
    lapsed.value = !code.picture
    if (!code.picture) return void (verifyStatus.value = 0)
    writeOffCodeUrl.value = code.picture
    encryptionData = code.id
    await check()
  }

  async function check() {
    const asked = encryptionData
    if (!asked || asking) return
    asking = true
    const path = `/client/WechatApplet/checkVerify?dataId=${encodeURIComponent(asked)}`
    const reply = await get(path, 'wutip')
    asking = false
    if (!reply || asked !== encryptionData) return
    if (reply.resultCode === waiting) return void (verifyStatus.value = 0)
    encryptionData = ''
    lapsed.value = true
    if (reply.resultCode !== scanned) return
    verifyStatus.value = 1
    done?.()
  }

  every(1000, check)

  return { writeOffCodeUrl, lapsed, verifyStatus, makeCode }
}

async function draw(writeOff: WriteOff) {
  const reply = await postJson<string>('/client/WechatApplet/saveShareQRCodeDate', writeOff)
  const id = success(reply) ? reply.data : ''
  const { orderId, orderType } = writeOff
  const content = `orderId=${orderId}&orderType=${orderType}&encryptionData=${id}`
  const bytes = id && (await getBase64('/client/QrCode/generateCode', { content }))
  return { id, picture: bytes ? dataAddress(bytes) : '' }
}
