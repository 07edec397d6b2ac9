import type { Ref } from 'vue'
import { getData, success } from '@/foundation/request'
import type { PavilionStockRow } from '@/foundation/records/bookItem'
import { hideLoading, showLoading, showToast } from '@/runtime/overlays'
import { topPage, usePage } from '@/runtime/pages'
import type { BookBasketCategory } from '../bookBasket'

/** As the server names them: copies to borrow, copies to buy. */
type StockMode = '1' | '2'

const patience = 15_000
const gone = {
  1: '选中图书暂无可借库存，请重新选择',
  2: '选中图书暂无可买库存，请重新选择',
}

/** The pavilions of the region that have the title for this; nothing without an answer in time. */
async function pavilionsWith({ categoryId, secondHandFineness }: BookBasketCategory, mode: StockMode) {
  const grade = mode === '2' ? secondHandFineness || '' : ''
  const asked = getData<PavilionStockRow[]>(
    '/client/bookItem/queryItemByWarehouse',
    { categoryId, secondType: mode, secondHandFineness: grade },
    'wutip',
  )
  const late = new Promise<undefined>((resolve) => setTimeout(resolve, patience, undefined))
  const reply = await Promise.race([asked, late])
  return success(reply) && Array.isArray(reply.data) ? reply.data : undefined
}

/**
 * Rechecks the stock before a checkout opens. When a book is gone, the selection is cleared and the basket reloaded.
 */
export function useStockCheck(checkedArr: Ref<string[]>, startAnew: () => unknown) {
  const page = usePage()
  let running = false

  function refuse(text: string) {
    showToast(text, { duration: 2000 })
    checkedArr.value = []
    void startAnew()
    return false
  }

  return async function validateBasketBookInventory(
    rows: readonly BookBasketCategory[],
    mode: StockMode,
  ): Promise<boolean> {
    if (running) return false
    if (!rows.length || rows.some(({ categoryId, warehouseCode }) => !categoryId || !warehouseCode))
      return refuse('书篮信息已变更，请重新选择')
    const before = checkedArr.value.join()
    running = true
    showLoading('核对库存中')
    const found = await Promise.all(rows.map((row) => pavilionsWith(row, mode)))
    running = false
    hideLoading()

    if (found.includes(undefined)) {
      showToast('库存核对失败，请重试', { duration: 2000 })
      return false
    }
    const isThere = rows.every((row, at) =>
      found[at]!.some(({ warehouseCode }) => warehouseCode === row.warehouseCode),
    )
    if (!isThere) return refuse(gone[mode])
    // The reader may have left meanwhile, or chosen anew.
    return topPage() === page && checkedArr.value.join() === before
  }
}
