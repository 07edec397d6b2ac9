import { computed, reactive } from 'vue'
import { basketCount } from '@/foundation/login/loginState'
import { getData, success } from '@/foundation/request'
import { store } from '@/foundation/store'
import { getStorage } from '@/phone/storage'

interface CartRow {
  available?: boolean
  quantity?: number
}

/** How many copies of a personal-study cart can still be bought. */
export const countCart = (rows: unknown) =>
  Array.isArray(rows)
    ? (rows as CartRow[])
        .filter((row) => row && row.available !== false)
        .reduce((sum, { quantity }) => sum + (Number(quantity ?? 1) || 0), 0)
    : 0

/** The number on the basket's tab: the basket kept on the phone, the one on the server and the study cart. */
export function useBasketBadge() {
  const parts = reactive({ phone: 0, server: 0, study: 0 })
  let counted: string | undefined
  let run = 0

  /** Recounts. The previous figures stay until the responses arrive, unless the user has changed. */
  async function getRegeo() {
    const own = ++run
    const token = store.loginStatus ? getStorage('token') : undefined
    if (!token || token !== counted) Object.assign(parts, { phone: 0, server: 0, study: 0 })
    counted = token
    if (!token) return

    const stillMine = () => own === run && store.loginStatus && getStorage('token') === token
    const basket = getStorage('findBooksBasket')
    parts.phone = Array.isArray(basket) ? basket.length : 0
    await Promise.all([
      basketCount().then((count) => {
        if (stillMine()) parts.server = Number(count) || 0
      }),
      getData('/client/personalBookstore/cart', {}, 'background').then((reply) => {
        if (stillMine()) parts.study = success(reply) ? countCart(reply.data) : 0
      }),
    ])
  }

  const badge = computed(() => (store.loginStatus ? parts.phone + parts.server + parts.study : 0))
  return { badge, getRegeo }
}
