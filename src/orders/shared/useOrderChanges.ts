import { useAction } from '@/foundation/async/useAction'
import { wait } from '@/foundation/async/wait'
import { post, postJson, success } from '@/foundation/request'
import { showModal, showToast, type ModalOptions } from '@/runtime/overlays'

interface Change {
  question?: ModalOptions
  send: (orderId: string) => ReturnType<typeof post>
  /** The toast; by default the server's message. */
  done?: string
}

/** Asks, sends, toasts, and calls `reload` a second later. Taps are ignored until the order shows its new state. */
function useChange({ question, send, done }: Change, reload: (orderId: string) => unknown) {
  return useAction(async (orderId: string) => {
    if (question && !(await showModal(question))) return
    const reply = await send(orderId)
    if (!success(reply)) return
    showToast(done ?? reply.resultDes ?? '操作成功')
    await wait(1000)
    await reload(orderId)
  })
}

type Reload = Parameters<typeof useChange>[1]

/** Cancels an order of new books or a group buy. Used copies are cancelled with `cancelReason.vue`. */
export const useCancelNew = (reload: Reload) =>
  useChange(
    {
      question: { title: '提示', content: '确定取消订单?' },
      send: (orderId) => post('/client/orderNew/cancel', { orderId }),
      done: '取消订单成功',
    },
    reload,
  )

/** Confirms that the books of a group buy were picked up. The list of recent orders has its own wording. */
export const useReceiveGroup = (reload: Reload, { recent = false } = {}) =>
  useChange(
    {
      question: {
        title: '取书确认',
        content: recent ? '请确保您已取走团购图书。' : '请确保您已取走图书。',
        cancelText: '未取走',
        confirmText: '已取书',
      },
      send: (orderId) => post('/client/orderNew/receivedBook', { orderId }),
      done: recent ? undefined : '操作成功',
    },
    reload,
  )

/** Goes on with those used copies of an order that were found. */
export const useContinueSecond = (reload: Reload) =>
  useChange(
    {
      send: (orderId) => post(`/client/orderSecond/cancelSomeBook?orderId=${encodeURIComponent(orderId)}`),
      done: '操作成功',
    },
    reload,
  )

/** Confirms that the parcel of a personal study has arrived. */
export const useReceiveStudy = (reload: () => unknown) =>
  useAction(async (orderId: string) => {
    if (!(await showModal({ title: '提示', content: '确认收货？', cancelText: '再想想' }))) return
    const path = `/client/personalBookstore/order/receive?orderId=${encodeURIComponent(orderId)}`
    if (!success(await postJson(path, {}, 'organizeNo'))) return
    showToast('确认成功', { icon: 'success' })
    await reload()
  })
