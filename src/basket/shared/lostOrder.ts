import { removeStorage } from '@/phone/storage'
import { hideToast, showModal, showToast } from '@/runtime/overlays'
import { openPage, topPage, usePage, type PageAddress } from '@/runtime/pages'

/** What a checkout has made: one order, or from two pavilions on a group of them under one id. */
export interface MadeOrder {
  orderId: string
  orderNum: number
}

export type Found = MadeOrder | 'none' | 'unknown'

/** False when one comparison fails, true when all hold, and nothing when a missing field leaves it open. */
export const verdict = (...checks: (boolean | undefined)[]) =>
  checks.includes(false) ? false : checks.every(Boolean) || undefined

/**
 * Picks a checkout's order from a list; `parts` has a test for each order that the checkout makes. Lists don't tell
 * a group's id, so a group stays unknown.
 */
export function pickOrder<Row extends { id?: string | null }>(
  rows: readonly Row[],
  parts: ((row: Row) => boolean | undefined)[],
): Found {
  const [row, ...more] = rows.filter((one) => parts.some((fits) => fits(one) !== false))
  if (!row) return 'none'
  const certain = parts.length === 1 && !more.length && parts.every((fits) => fits(row))
  return certain && row.id ? { orderId: row.id, orderNum: 1 } : 'unknown'
}

interface Search {
  find: () => Promise<Found>
  /** Goes on with the order that was found. It may be an older one, so it is never paid without the sheet. */
  resume: (order: MadeOrder) => unknown
  /** Where the reader can look for the order. */
  list: { name: string; page: PageAddress }
}

/** After the answer to an order was lost, the list of orders is searched before the order is sent again. */
export function useLostOrder({ find, resume, list }: Search) {
  const page = usePage()

  async function recover() {
    const found = await find()
    if (typeof found === 'string') return found
    hideToast()
    await resume(found)
    return 'found'
  }

  async function offerOrders() {
    if (topPage() !== page) return
    hideToast()
    const content = `暂时无法确认订单是否已提交，请先到${list.name}中查看。`
    if (!(await showModal({ title: '提示', content, confirmText: '查看订单' }))) return
    removeStorage('danshua2')
    await openPage(list.page)
  }

  async function afterLoss() {
    const found = await recover()
    if (found === 'unknown') await offerOrders()
    else if (found === 'none') showToast('订单未提交成功，请重试', { duration: 2000 })
  }

  async function maySendAgain() {
    const found = await recover()
    if (found !== 'unknown') return found === 'none'
    const content = '上一次的订单可能已经提交，再次提交可能会重复下单。'
    return showModal({ title: '提示', content, confirmText: '仍要提交' })
  }

  return { afterLoss, maySendAgain }
}
