import { ref, shallowRef } from 'vue'
import { useAction } from '@/foundation/async/useAction'
import { getData, success } from '@/foundation/request'
import { getStorage, removeStorage } from '@/phone/storage'
import { onUnload, topPage, type Query } from '@/runtime/pages'
import type { Listing } from '@/shell/cards/studyListing'
import { checkedProduct, piecesOf, productOfListing, type CheckoutProduct } from './checkoutProduct'

function handedOver({ id, basket }: Partial<Query>): CheckoutProduct[] {
  const one = getStorage('personalStudyCheckoutProduct')
  const all = getStorage('personalStudyCheckoutProducts')
  if (basket === '1' && Array.isArray(all) && all.length) return all
  return id && one && String(one.id) === id ? [one] : []
}

/** The goods of the checkout, shown only once each has been found to be still on sale; `ready` runs once they are. */
export function useCheckoutProducts(ready: () => unknown) {
  const products = shallowRef<CheckoutProduct[]>([])
  const loadError = ref('')
  let checkoutSource: CheckoutProduct[] = []
  let listingIds: CheckoutProduct['id'][] = []

  const reloadProducts = useAction(async () => {
    const checked: CheckoutProduct[] = []
    loadError.value = ''
    for (const [place, listingId] of listingIds.entries()) {
      const reply = await getData<Listing>('/client/personalBookstore/listing/detail', { listingId }, 'wutip')
      if (!success(reply) || !reply.data?.id) return (loadError.value = '商品信息加载失败，请重试')
      const product = checkedProduct(checkoutSource[place] ?? productOfListing(reply.data), reply.data)
      if (!product) return (loadError.value = '商品已下架、售出或库存不足，请返回重新选择')
      checked.push(product)
    }
    const isFirst = !products.value.length
    products.value = checked
    if (checked.length && isFirst) void ready()
  })

  function start(query: Partial<Query>) {
    checkoutSource = handedOver(query)
    listingIds = checkoutSource.length ? checkoutSource.map(({ id }) => id) : query.id ? [query.id] : []
    return reloadProducts()
  }

  // Left in storage, an old quantity would apply to a later purchase of the same listing. Only a reload and a login in
  // the page's place open the same checkout again.
  onUnload(() => {
    if (topPage()?.route === 'pages/index/login') return
    removeStorage('personalStudyCheckoutProduct')
    removeStorage('personalStudyCheckoutProducts')
  })

  /** What was handed over, known also when it can't be shown. */
  const wanted = () => listingIds.map((id, place) => [id, piecesOf(checkoutSource[place] ?? {})])

  return { products, loadError, loading: reloadProducts.busy, reloadProducts, start, wanted }
}
