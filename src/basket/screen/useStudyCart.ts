import { computed, ref, shallowRef } from 'vue'
import { latest } from '@/foundation/async/latest'
import { encodeFields, getData, post, success, type Flag } from '@/foundation/request'
import { store } from '@/foundation/store'
import { useAction } from '@/foundation/async/useAction'
import { showModal, showToast } from '@/runtime/overlays'
import type { StudyListing } from '@/shell/cards/studyListing'
import { refreshedProduct, studyRooms, type StudyCartProduct, type StudyRoomGroup } from '../studyCart'

/** The goods of personal studies that the reader has put aside. They live in a cart of their own. */
export function useStudyCart() {
  const personalStudyBasket = shallowRef<StudyRoomGroup[]>([])
  const invalidPersonalStudyProducts = shallowRef<StudyCartProduct[]>([])
  const newest = latest()
  /** Goods that are being removed: a stale response must not bring them back. */
  const leaving = new Set<string>()

  function show(rooms: StudyRoomGroup[], invalid: StudyCartProduct[]) {
    const stays = ({ id }: StudyCartProduct) => !leaving.has(id)
    personalStudyBasket.value = rooms
      .map((room) => ({ ...room, products: room.products.filter(stays) }))
      .filter(({ products }) => products.length)
    invalidPersonalStudyProducts.value = invalid.filter(stays)
  }

  async function loadPersonalStudyCart() {
    if (!store.loginStatus) {
      newest.drop()
      return show([], [])
    }
    const reply = await newest(getData('/client/personalBookstore/cart', {}, 'wutip'))
    if (!success(reply)) return
    const { rooms, invalid } = studyRooms(reply.data)
    show(rooms, invalid)
  }

  async function remove(id: string, flag: Flag) {
    const reply = await post(
      `/client/personalBookstore/cart/delete?${encodeFields({ listingId: id })}`,
      {},
      flag,
    )
    return success(reply)
  }

  /** Takes goods out of the cart. True when the server has removed any. */
  async function removePersonalStudyProducts(ids: readonly string[]) {
    for (const id of ids) leaving.add(id)
    show(personalStudyBasket.value, invalidPersonalStudyProducts.value)
    const removed = await Promise.all(ids.map((id) => remove(id, 'organizeNo')))
    for (const id of ids) leaving.delete(id)
    return removed.includes(true)
  }

  const clearingInvalidStudyCart = ref(false)
  const clearInvalidPersonalStudyCart = useAction(async () => {
    const sure = await showModal({ title: '清空失效商品', content: '确认从书篮移除全部失效商品？' })
    if (!sure) return
    clearingInvalidStudyCart.value = true
    for (const { id } of invalidPersonalStudyProducts.value) if (!(await remove(id, 'wutip'))) break
    clearingInvalidStudyCart.value = false
    await loadPersonalStudyCart()
  })

  /** Rechecks price and stock before the checkout; undefined when a product is no longer available. */
  async function validatePersonalStudyCheckout(products: readonly StudyCartProduct[]) {
    const refreshed: StudyCartProduct[] = []
    for (const product of products) {
      const path = '/client/personalBookstore/listing/detail'
      const reply = await getData<Partial<StudyListing>>(path, { listingId: product.id }, 'wutip')
      const listing = success(reply) && reply.data
      const now = listing && refreshedProduct(product, listing)
      if (!now) {
        showToast(listing ? '选中的商品已被借走或售出' : '库存核对失败，请重试', { duration: 2000 })
        await loadPersonalStudyCart()
        return
      }
      refreshed.push(now)
    }
    return refreshed
  }

  return {
    personalStudyBasket,
    invalidPersonalStudyProducts,
    personalStudyProducts: computed(() => personalStudyBasket.value.flatMap(({ products }) => products)),
    clearingInvalidStudyCart,
    loadPersonalStudyCart,
    removePersonalStudyProducts,
    clearInvalidPersonalStudyCart,
    validatePersonalStudyCheckout,
  }
}
