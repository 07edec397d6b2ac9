import type { ModalContent } from '@/foundation/components/pageModal.vue'
import type { Pavilion } from '@/foundation/records/bookWarehouse'

const acceptedKinds: Record<number, string> = { 2: '成人图书', 3: '青少儿童图书' }

/** The question before a share order is sent. */
export function confirmationOf(byCourier: boolean, pavilion?: Pavilion): ModalContent {
  const delivery = byCourier
    ? [
        { text: '快递取件后，请及时前往' },
        { text: '「我的订单」', highlight: true },
        { text: '支付快递费用。' },
      ]
    : [{ text: '请在15天内将图书送至书阁，超时将自动取消。' }]
  const receiver = pavilion?.warehouse
    ? [{ text: '图书将送至' }, { text: `「${pavilion.warehouse}」`, highlight: true }, { text: '。' }]
    : []
  const kind = acceptedKinds[Number(pavilion?.adviseReceivedBookClassification)]
  const restriction = [
    { text: '该书阁仅接收' },
    { text: `「${kind}」`, highlight: true },
    { text: `，其他类型图书将被拒收，${byCourier ? '请在寄出前仔细核对' : '请在送出前仔细核对'}。` },
  ]
  return {
    title: '是否确认提交？',
    cancelText: '返回核对',
    confirmText: '确认提交',
    textParts: kind ? [...receiver, ...restriction] : receiver,
    text1Parts: delivery,
  }
}
