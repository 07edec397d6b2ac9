import type { Sparse } from '@/foundation/records/sparse'
import { getData, type Rows } from '@/foundation/request'
import { failing } from '../common/useFaults'
import { purchaseKinds } from './purchaseCodes'

export * from './purchaseCodes'

export const blankRequest = () => ({
  buyerName: '',
  contactPerson: '',
  contactPhone: '',
  purchaseType: '',
  purchaseFileId: '',
  purchaseFileName: '',
  purchaseBookList: '',
  /** Sets of the recommended list, or volumes of any books. */
  purchaseNum: '',
  procureDesc: '',
})
export type PurchaseRequest = ReturnType<typeof blankRequest>

/** A request to buy books in bulk. */
export type OrderPurchase = Sparse<
  Omit<PurchaseRequest, 'purchaseType'> & {
    id: string
    purchaseType: string | number
    status: string | number
    orderTime: string
    orderFinishTime: string
  }
>

const { ownList, recommendedList, anyBooks } = purchaseKinds

export const purchaseTypes: Record<string, string> = { 1: '指定书单', 2: '推荐书单', 3: '无明确要求' }
export const recommendedLists: Record<string, string> = { 1: '推荐书单1', 2: '推荐书单2', 3: '推荐书单3' }

const states: Record<string, { name: string; badge: string; look: string; lines: string[] }> = {
  1: {
    name: '待确认',
    badge: 'badge-brand',
    look: 'i-tabler-headset',
    lines: ['专属客服将尽快与您联系', '届时请保持电话畅通'],
  },
  2: {
    name: '采购中',
    badge: 'badge-price',
    look: 'i-tabler-truck-delivery',
    lines: ['正在为您采购中', '请耐心等待收获'],
  },
  3: {
    name: '已完成',
    badge: 'badge-success',
    look: 'i-tabler-circle-check',
    lines: ['您的集采订单已完成', '感谢您使用Pagora'],
  },
  4: { name: '已取消', badge: 'badge-soft', look: 'i-tabler-circle-x', lines: ['您的集采订单已取消'] },
}

export const stateOf = (order?: OrderPurchase) => states[String(order?.status)]
export const typeName = ({ purchaseType }: OrderPurchase) => purchaseTypes[String(purchaseType)]

export const queryPurchases = (pageNum: number, pageSize: number) =>
  getData<Rows<OrderPurchase>>('/client/orderPurchase/query', { pageSize, pageNum })

const isCount = (text: string) => /^[1-9]\d*$/.test(text) && Number(text) < 9_999_999_999
const countRule = '仅支持输入整数，且大于0小于9999999999'

export function requestFaults(form: PurchaseRequest) {
  const { purchaseType: type, purchaseNum: count } = form
  return failing(
    [!form.buyerName, 'buyerName', '请填写采购方'],
    [!form.contactPerson, 'contactPerson', '请填写联系人'],
    [!form.contactPhone, 'contactPhone', '请填写联系电话'],
    [!type, 'purchaseType', '请选择采购图书'],
    [type === ownList && !form.purchaseFileId, 'purchaseFileId', '请上传附件'],
    [type === recommendedList && !form.purchaseBookList, 'purchaseBookList', '请选择书单'],
    [type === recommendedList && !count, 'purchaseNum', '请填写采购套数'],
    [type === recommendedList && !isCount(count), 'purchaseNum', `采购套数${countRule}`],
    [type === anyBooks && count && !isCount(count), 'purchaseNum', `采购册数${countRule}`],
  )
}

/** What was entered for another type goes out empty. */
export const requestBody = (form: PurchaseRequest): PurchaseRequest => ({
  ...form,
  ...(form.purchaseType === ownList ? { purchaseNum: '' } : { purchaseFileId: '', purchaseFileName: '' }),
  ...(form.purchaseType !== recommendedList && { purchaseBookList: '' }),
})

const emoji =
  /[\ud83c-\ud83e][\udc00-\udfff](?:\u200d|\ufe0f)?|[\d*#]\ufe0f\u20e3|[\d#]\u20e3|[\u203c-\u3299]\ufe0f\u200d?|[\u2122-\u2b55\u303d\u3030\u00a9\u00ae]/g

export const withoutEmoji = (text: string) => text.replace(emoji, '')
export const plainNotes = (text: string) =>
  text.replace(/[^\u4e00-\u9fa5a-zA-Z\d\s,.?!，。？！…—&$=()+\-*/{}[\]]/g, '')

/** Cuts the middle out of a file name of more than `longest` characters. */
export function shortName(name: string, longest: number, head: number, tail: number) {
  const letters = [...name]
  return letters.length > longest
    ? [...letters.slice(0, head), '...', ...letters.slice(-tail)].join('')
    : name
}
