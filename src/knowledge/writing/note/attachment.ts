import { chooseFiles } from '@/phone/pictures'

export const attachmentKinds = ['doc', 'xls', 'ppt', 'pdf', 'docx', 'xlsx', 'pptx']

export interface Attachment {
  /** 1 free, 2 paid */
  paymentType: 1 | 2
  downloadAmount: string
  fileName: string
  filepath: string
}

export const chooseDocument = async () => (await chooseFiles({ extensions: attachmentKinds }))[0]

export const isPrice = (typed: string) => /^\d*\.?\d*$/.test(typed) && Number(typed) > 0

/** Why an attachment can't have this price; nothing when it can. */
export function priceRefusal(paid: boolean, typed: string) {
  if (paid && !isPrice(typed)) return '请填写单价'
  if (Number(typed) > 100) return '金额不得大于100'
}
