import { computed, reactive, shallowRef } from 'vue'
import { recordStep } from '@/foundation/async/recordStep'
import { jiequName } from '@/foundation/format/text'
import { entrySaved } from '@/foundation/navigation/back'
import { useUnsaved } from '@/foundation/navigation/useUnsaved'
import { isSelfPickup } from '@/orders/shared/studyOrder'
import { showActionSheet, showToast } from '@/runtime/overlays'
import { usePage } from '@/runtime/pages'
import { storedPhotos, uploadPhotos } from '../../../common/studyPhotos'
import { isRefundOnly, refundReasons, refundTypes, returnMethods } from '../../afterSaleRules'
import { lineOf, linesOf, productRow, type OrderLine } from '../../record/studyOrder'
import { postAfterSale } from '../afterSaleCase'
import { applicationFreightTip, hasReceived, maximumRefund, refundQuantity, validAmount } from './application'
import type { RefundCase } from './useRefundCase'

export const periodOver = '当前订单已不在售后有效期内'

/** The form starts from the order, or from the record that it replaces. */
export function useApplication(refund: RefundCase) {
  const page = usePage()
  const { order, source } = refund
  const lines = linesOf(order)
  const leftOf = (one: OrderLine) => maximumRefund(order, one, refund.saleRows)
  const refundable = source ? undefined : lines.find((one) => Number(leftOf(one)) > 0)
  const line = shallowRef(refundable ?? lineOf(order, source?.orderItemId))
  const quantity = computed(() => refundQuantity(line.value, refund.saleRows))
  const maximum = computed(() => leftOf(line.value))

  const receivedGoods = hasReceived(order, source)
  const form = reactive({
    receivedGoods,
    isReturn: source ? !isRefundOnly(source) : receivedGoods,
    reason: source?.refundReasonCode ?? '',
    refundAmount: maximum.value,
    desc: source?.reasonDescription ?? '',
    images: storedPhotos(source?.evidenceImageIds),
  })
  useUnsaved(() => form)

  const reasons = (): readonly string[] => refundReasons[form.receivedGoods ? 'received' : 'notReceived']
  const freightTip = computed(() =>
    form.isReturn && !isSelfPickup(order) ? applicationFreightTip(form.reason) : '',
  )

  async function chooseOrderItem() {
    // Two lines can have the same name, and one of them may have been refunded.
    const names = lines.map(
      (one, place) => `${place + 1}. ${jiequName(productRow(one).name, 10)} 可退 ¥${leftOf(one)}`,
    )
    const chosen = lines[await showActionSheet(names, '选择售后商品')]
    if (!chosen) return
    line.value = chosen
    form.refundAmount = maximum.value
  }

  function chooseReceived(received: boolean) {
    form.receivedGoods = received
    if (!received) form.isReturn = false
    // The reason decides who pays for the return, so none may stay that can't be chosen any more.
    if (!reasons().includes(form.reason)) form.reason = ''
  }

  function chooseReturn(isReturn: boolean) {
    if (isReturn && !form.receivedGoods) showToast('收到商品后可申请退货退款')
    else form.isReturn = isReturn
  }

  async function chooseReason() {
    form.reason = reasons()[await showActionSheet([...reasons()])] ?? form.reason
  }

  function fault() {
    if (!refund.canApply) return periodOver
    if (!form.reason) return '请选择售后原因'
    if (!validAmount(form.refundAmount, maximum.value)) return '退款金额不正确'
    return form.isReturn && !form.receivedGoods ? '请先确认已收到商品' : ''
  }

  const returnMethod = isSelfPickup(order) ? returnMethods.dropoff : returnMethods.pickup
  const apply = recordStep({
    send: (imageIds: string[]) =>
      postAfterSale(source ? 'reapply' : 'apply', {
        orderId: refund.orderId,
        orderItemId: line.value.id ?? null,
        sourceAfterSaleId: source?.id ?? null,
        receivedGoods: form.receivedGoods,
        refundType: form.isReturn ? refundTypes.withReturn : refundTypes.refundOnly,
        refundQuantity: quantity.value,
        refundReasonCode: form.reason,
        reasonDescription: form.desc.trim(),
        goodsRefundAmount: Number(form.refundAmount),
        freightRefundAmount: 0,
        returnMethod: form.isReturn ? returnMethod : null,
        evidenceImageIds: JSON.stringify(imageIds),
      }),
    read: refund.reread,
    isDone: ({ sale }) => !!sale,
    done(reply) {
      entrySaved(page)
      showToast('申请已提交', { icon: 'success' })
      if (reply?.data) refund.show(reply.data)
    },
  })

  async function send() {
    const imageIds = await uploadPhotos(form.images, '凭证上传失败')
    if (imageIds) await apply(imageIds)
  }

  const submit = () => (fault() ? showToast(fault()) : refund.write(send))

  return {
    form,
    line,
    quantity,
    maximum,
    freightTip,
    chooseOrderItem,
    chooseReceived,
    chooseReturn,
    chooseReason,
    submit,
  }
}
