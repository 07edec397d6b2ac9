import { reactive, ref, shallowRef } from 'vue'
import { latest } from '@/foundation/async/latest'
import { useAction } from '@/foundation/async/useAction'
import { wait } from '@/foundation/async/wait'
import { isSet, type Sparse } from '@/foundation/records/sparse'
import { getData, success } from '@/foundation/request'
import { currentAfterSale, listAfterSales } from '@/orders/shared/latestAfterSale'
import { usePage } from '@/runtime/pages'
import type { StudyAfterSale } from '../../afterSaleRules'
import { orderPath, type OrderDetail } from '../../record/studyOrder'
import { readAfterSale, type AfterSaleCase } from '../afterSaleCase'
import { sellerState, type SellerCase } from './sellerState'

const timeLimit = 15_000

/** The case, or the text of what went wrong. */
async function readCase(afterSaleId: string): Promise<AfterSaleCase | string> {
  const sale = await readAfterSale(afterSaleId)
  if (!sale?.id || !sale.orderId) return '售后详情加载失败'
  if (![sale.applyRefundAmount, sale.goodsRefundAmount, sale.freightRefundAmount].some(isSet))
    return '售后金额数据不完整'
  const reply = await getData<Sparse<OrderDetail>>(`${orderPath}/detail`, { orderId: sale.orderId }, 'wutip')
  if (!success(reply)) return '订单信息加载失败'
  const { order, bookstore } = reply.data ?? {}
  return order?.id ? { sale, order, bookstore: bookstore ?? {} } : '订单信息不完整'
}

async function findCase(orderId?: string) {
  if (!orderId) return '缺少售后订单信息'
  const rows = await listAfterSales(orderId, true)
  if (!rows) return '售后申请加载失败'
  const id = currentAfterSale(rows)?.id
  return id ? readCase(id) : '未找到售后申请'
}

/** The after-sale that the seller handles. Once shown it stays, also when a reload fails. */
export function useSellerCase() {
  const { query } = usePage()
  const shown = shallowRef<SellerCase>()
  const loadError = ref('')
  const newest = latest()

  function show(read: AfterSaleCase) {
    shown.value = { ...read, status: sellerState(read.sale, shown.value?.status) }
  }

  /** Resolves with the case once it is shown. */
  async function load(): Promise<SellerCase | undefined> {
    const id = shown.value?.sale.id || query.afterSaleId
    loadError.value = ''
    const late = wait(timeLimit).then(() => '售后详情加载超时，请稍后重试')
    const read = await newest(Promise.race([id ? readCase(id) : findCase(query.orderId), late]))
    if (!read) return
    if (typeof read === 'string') return void (loadError.value = read)
    show(read)
    return shown.value
  }

  /** One write at a time; a load that began before it would bring an old record. */
  const write = useAction((work: () => unknown) => {
    newest.drop()
    return work()
  })

  /** What a write has done is known before the reload, which may fail. */
  const amend = (fields: StudyAfterSale) =>
    show({ ...shown.value!, sale: { ...shown.value!.sale, ...fields } })

  return reactive({ shown, loadError, load, write, amend, submitting: write.busy })
}

export type HandledCase = ReturnType<typeof useSellerCase>
