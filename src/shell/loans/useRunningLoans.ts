import { computed, ref, shallowRef } from 'vue'
import { latest } from '@/foundation/async/latest'
import { getData, success, type Rows } from '@/foundation/request'
import { store } from '@/foundation/store'
import { every } from '@/runtime/pages'
import { rowsOf } from '@/foundation/request/rowsOf'
import { dueFirst, loanTime, type RunningLoan } from './runningLoan'

/** How many loans the carousel shows. */
const shown = 3

/** The reader's running loans, with their countdowns. */
export function useRunningLoans() {
  const orderLoanList = shallowRef<RunningLoan[]>([])
  const newest = latest()
  const now = ref(0)
  let counting = false

  every(1000, () => counting && now.value++)

  /** With a pavilion's code, only the loans from there. */
  async function getBorrowing({ warehouseCode }: { warehouseCode?: string } = {}) {
    if (!store.loginStatus) {
      newest.drop()
      orderLoanList.value = []
      return
    }
    // Also when this request is slow or fails, the loans that are shown go on counting.
    counting = true
    const asked = { finished: 3, warehouseCode, pageFlag: false }
    const reply = await newest(getData<Rows<RunningLoan>>('/client/orderLoan/query', asked))
    if (!success(reply)) return
    orderLoanList.value = dueFirst(rowsOf(reply) ?? [])
    now.value++
  }

  const clearInter = () => void (counting = false)

  const loans = computed(() => {
    void now.value
    return orderLoanList.value.slice(0, shown).map((loan) => ({ ...loan, time: loanTime(loan) }))
  })
  return { loans, getBorrowing, clearInter }
}
