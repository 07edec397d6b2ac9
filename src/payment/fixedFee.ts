import { ref } from 'vue'
import { latest } from '@/foundation/latest'
import { numadd, type Amount } from '@/foundation/money'
import { get } from '@/foundation/request'

/** An amount that the server has fixed, and what it is for: freight coupons (1), reading coupons (2) or the `title`. */
export interface FixedFee {
  couponGroupFee?: Amount
  type: 1 | 2 | -1
  title?: string
}

/** How a fixed amount can be paid: row 0 from the balance, when that suffices, row 1 through WeChat. */
export function usePayMethod() {
  const typeId = ref(0)
  const canselect = ref(true)
  const yedata = ref('0')
  const newest = latest()

  /** Reads the balance anew and chooses for the reader. */
  async function prepare(amount: Amount) {
    const reply = await newest(
      get<{ remaining?: number; donation?: number } | null>('/client/userFinance/query'),
    )
    if (!reply?.data) return
    yedata.value = numadd(reply.data.remaining ?? 0, reply.data.donation ?? 0)
    canselect.value = Number(yedata.value) >= Number(amount ?? 0)
    typeId.value = canselect.value ? 0 : 1
  }
  return { typeId, canselect, yedata, prepare }
}
