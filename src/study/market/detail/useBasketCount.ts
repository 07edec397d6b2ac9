import { computed, ref } from 'vue'
import { latest } from '@/foundation/async/latest'
import { basketCount as countServerBasket } from '@/foundation/login/loginState'
import { findBooksBasket } from '@/foundation/records/findBooksBasket'
import { getData, success } from '@/foundation/request'
import { store } from '@/foundation/store'
import { countCart } from '@/shell/tabs/useBasketBadge'

async function countOnServer() {
  const books = store.loginStatus ? await countServerBasket() : undefined
  if (books === undefined) return 0
  const cart = await getData('/client/personalBookstore/cart', {}, 'wutip')
  return success(cart) ? (Number(books) || 0) + countCart(cart.data) : 0
}

/** Unlike the tab's badge, this one counts the phone's own basket for visitors too. */
export function useBasketCount() {
  const onPhone = ref(0)
  const onServer = ref(0)
  const newest = latest()

  async function getBasketCount() {
    onPhone.value = findBooksBasket.count()
    onServer.value = (await newest(countOnServer())) ?? onServer.value
  }

  return { basketCount: computed(() => onPhone.value + onServer.value), getBasketCount }
}
