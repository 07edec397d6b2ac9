import type { Ref } from 'vue'
import { secondTypes, type SecondType } from '@/bookdetail/shared/usePavilionStock'
import { getData, success } from '@/foundation/request'
import type { PavilionStockRow } from '@/foundation/records/bookItem'
import { hideLoading, showLoading, showToast } from '@/runtime/overlays'
import { topPage, usePage } from '@/runtime/pages'
import type { BookBasketCategory } from '../bookBasket'

const patience = 15_000
const gone = {
  [secondTypes.borrow]: '选中图书暂无可借库存，请重新选择',
  [secondTypes.buy]: '选中图书暂无可买库存，请重新选择',
}

/** The pavilions of the region that have the title for this; nothing without an answer in time. */
async function pavilionsWith({ categoryId, secondHandFineness }: BookBasketCategory, secondType: SecondType) {
  const grade = secondType === secondTypes.buy ? secondHandFineness || '' : ''
  const asked = getData<PavilionStockRow[]>(
    '/client/bookItem/queryItemByWarehouse',
    { categoryId, secondType, secondHandFineness: grade },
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
    secondType: SecondType,
  ): Promise<boolean> {
    if (running) return false
    if (!rows.length || rows.some(({ categoryId, warehouseCode }) => !categoryId || !warehouseCode))
      return refuse('书篮信息已变更，请重新选择')
    const before = checkedArr.value.join()
    running = true
    showLoading('核对库存中')
    const found = await Promise.all(rows.map((row) => pavilionsWith(row, secondType)))
    running = false
    hideLoading()

    if (found.includes(undefined)) {
      showToast('库存核对失败，请重试', { duration: 2000 })
      return false
    }
    const isThere = rows.every((row, at) =>
      found[at]!.some(({ warehouseCode }) => warehouseCode === row.warehouseCode),
    )
    if (!isThere) return refuse(gone[secondType])
    // The reader may have left meanwhile, or chosen anew.
    return topPage() === page && checkedArr.value.join() === before
  }
}
