import { ref } from 'vue'
import { latest } from '@/foundation/async/latest'
import { chooseSpreadsheet } from '@/foundation/device/chooseSpreadsheet'
import { uploadFile } from '@/foundation/request/uploads'
import { showToast } from '@/runtime/overlays'
import type { PurchaseRequest } from './orderPurchase'

/** Picks and uploads the buyer's spreadsheet. The form's file id always belongs to its file name. */
export function useListFile(form: PurchaseRequest) {
  const uploading = ref(false)
  const newest = latest()

  async function pick() {
    const file = await chooseSpreadsheet()
    if (!file) return
    form.purchaseFileName = file.name
    form.purchaseFileId = ''
    uploading.value = true
    const replies = await newest(uploadFile([file.path], 'suo'))
    if (!replies) return
    uploading.value = false
    const [reply] = replies
    form.purchaseFileId = reply?.data?.imageId ?? ''
    if (form.purchaseFileId) showToast('上传成功')
  }

  return { pick, uploading }
}
