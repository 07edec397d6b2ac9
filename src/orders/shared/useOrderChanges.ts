import { recordStepEach, type Step } from '@/foundation/async/recordStep'
import { useAction } from '@/foundation/async/useAction'
import { wait } from '@/foundation/async/wait'
import { post, postJson } from '@/foundation/request'
import type { Code } from '@/foundation/status/orderStates'
import { showModal, showToast, type ModalOptions } from '@/runtime/overlays'
import { isNewIn, type OrderNew } from './orderNew'
import { isSecondIn, type OrderSecond } from './orderSecond'
import { keyOfCode } from './studyOrder'

type OrderStep<Order> = Step<[orderId: string], Order>
/** Reads an order anew and shows it; nothing when it can't be read. */
type Read<Order> = OrderStep<Order>['read']

interface Change<Order> extends Omit<OrderStep<Order>, 'done'> {
  question?: ModalOptions
  /** The toast; by default the server's message. */
  done?: string
}

/** Asks, and takes the step. The order is read a second after the toast; until then taps are ignored. */
function useChange<Order>({ question, done: text, ...step }: Change<Order>) {
  const take = recordStepEach((orderId: string) => orderId, {
    ...step,
    done(reply) {
      showToast(text ?? reply?.resultDes ?? '操作成功')
      return wait(1000)
    },
  })
  return useAction(async (orderId: string) => {
    if (!question || (await showModal(question))) await take(orderId)
  })
}

/** Cancels an order of new books or a group buy. Used copies are cancelled with `cancelReason.vue`. */
export const useCancelNew = (read: Read<OrderNew>) =>
  useChange({
    question: { title: '提示', content: '确定取消订单?' },
    send: (orderId) => post('/client/orderNew/cancel', { orderId }),
    read,
    isDone: (order) => isNewIn(order, 'cancelled'),
    isFinal: true,
    done: '取消订单成功',
  })

/** Confirms that the books of a group buy were picked up. The list of recent orders has its own wording. */
export const useReceiveGroup = (read: Read<OrderNew>, { recent = false } = {}) =>
  useChange({
    question: {
      title: '取书确认',
      content: recent ? '请确保您已取走团购图书。' : '请确保您已取走图书。',
      cancelText: '未取走',
      confirmText: '已取书',
    },
    send: (orderId) => post('/client/orderNew/receivedBook', { orderId }),
    read,
    isDone: (order) => isNewIn(order, 'done'),
    isFinal: true,
    done: recent ? undefined : '操作成功',
  })

/** Goes on with those used copies of an order that were found. */
export const useContinueSecond = (read: Read<OrderSecond>) =>
  useChange({
    send: (orderId) => post(`/client/orderSecond/cancelSomeBook?orderId=${encodeURIComponent(orderId)}`),
    read,
    isDone: (order) => !isSecondIn(order, 'partlyFound', 'cancelled'),
    done: '操作成功',
  })

/** Confirms that the parcel of a personal study has arrived. */
export function useReceiveStudy(readStatus: Read<Code>) {
  const receive = recordStepEach((orderId: string) => orderId, {
    send(orderId: string) {
      const path = `/client/personalBookstore/order/receive?orderId=${encodeURIComponent(orderId)}`
      return postJson(path, {}, 'organizeNo')
    },
    read: readStatus,
    isDone: (status) => keyOfCode(status) === 'done',
    isFinal: true,
    done: () => showToast('确认成功', { icon: 'success' }),
  })
  return useAction(async (orderId: string) => {
    if (await showModal({ title: '提示', content: '确认收货？', cancelText: '再想想' }))
      await receive(orderId)
  })
}
