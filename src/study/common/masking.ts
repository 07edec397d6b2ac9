import { trimmed } from '@/foundation/format/text'

type Text = string | number | null | undefined

const hidden = '详细地址已隐藏'
const placeholders = [hidden, '暂无地址', '暂无书房地址', '个人书房地址']

/** The address, or nothing where the server sent a placeholder. */
export const readableAddress = (text: Text) => (placeholders.includes(trimmed(text)) ? '' : trimmed(text))

export const maskAddress = (text: Text) => (trimmed(text) ? hidden : '')

export function maskMobile(text: Text) {
  const mobile = trimmed(text)
  if (!mobile) return ''
  return /^\d{3}(\d{4}|\*{4})\d{4}$/.test(mobile) ? `${mobile.slice(0, 3)}****${mobile.slice(7)}` : '****'
}

export function maskName(text: Text) {
  const name = trimmed(text)
  if (!name || name.includes('*')) return name
  const [first, second] = name
  return second ? `${first}**` : '*'
}

/** An account name is public; the consignee's real name is masked. */
export const orderBuyerName = ({ buyerName, receiverName }: { buyerName?: Text; receiverName?: Text }) =>
  buyerName && buyerName !== receiverName ? String(buyerName) : maskName(buyerName || receiverName)
