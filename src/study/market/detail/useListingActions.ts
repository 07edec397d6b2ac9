import { computed } from 'vue'
import { recordStep } from '@/foundation/async/recordStep'
import { useAction } from '@/foundation/async/useAction'
import { isLoggedIn } from '@/foundation/login/loginState'
import { fixed } from '@/foundation/money'
import { useLeaving } from '@/foundation/navigation/useLeaving'
import { encodeFields, postJson, success } from '@/foundation/request'
import { store } from '@/foundation/store'
import { setStorage } from '@/phone/storage'
import { showModal, showToast } from '@/runtime/overlays'
import { openPage } from '@/runtime/pages'
import { isListingIn } from '@/shell/cards/studyListing'
import { openTradeChat } from '../../common/tradeChatLink'
import type { useBasketCount } from './useBasketCount'
import type { ListingState } from './useListing'

function ensureLogin() {
  if (isLoggedIn()) return true
  void openPage('/pages/index/login', { scene: 0 })
  return false
}

const send = (path: string, query: object) => postJson(`${path}?${encodeFields(query)}`, {}, 'organizeNo')

/** What the bottom bar does, for a buyer and for the owner. */
export function useListingActions(
  state: ListingState,
  basket: Pick<ReturnType<typeof useBasketCount>, 'getBasketCount' | 'piecesInCart'>,
) {
  const { product, owner, productOffShelf, loading, editing, away, loadError } = state
  const leave = useLeaving()

  const cannotBuy = computed(
    () => !product.value || !!loadError.value || owner.value || productOffShelf.value,
  )
  const mayStart = () => !cannotBuy.value && !loading.value && !away.value

  const addCart = useAction(async () => {
    if (!mayStart() || !ensureLogin()) return
    // The server refuses one more for lack of stock, as if the goods were sold.
    const hasAll = () => basket.piecesInCart(product.value!.id) >= product.value!.stock
    if (hasAll()) return showToast('已在书篮中')
    const reply = await send('/client/personalBookstore/cart/add', {
      listingId: product.value!.id,
      quantity: 1,
    })
    if (away.value) return
    const counting = basket.getBasketCount()
    if (success(reply)) return showToast('已加入书篮', { icon: 'success' })
    // The tap may have come before the basket was read.
    await counting
    if (away.value) return
    if (hasAll()) showToast('已在书篮中')
    else state.productLoadFailed(reply)
  })

  const purchaseDisabled = computed(() => !mayStart() || addCart.busy.value)

  const buyNow = useAction(async () => {
    if (purchaseDisabled.value || !ensureLogin() || !(await state.recheck())) return
    if (owner.value || !ensureLogin() || productOffShelf.value) return
    const fresh = product.value!
    setStorage('personalStudyCheckoutProduct', { ...fresh, condition: fresh.conditionName })
    await openPage('/pagesstudy/pages/checkout', { id: fresh.id })
  })

  function contactSeller() {
    if (!product.value || !ensureLogin()) return
    const { sellerUserId, roomName, id, name, price, cover } = product.value
    if (!sellerUserId) return showToast('卖家信息不完整')
    void openTradeChat({
      role: 'buyer',
      peerUserId: sellerUserId,
      peer: roomName,
      productId: id,
      product: name,
      price: fixed(price),
      cover,
    })
  }

  function openBookBasket() {
    if (!ensureLogin()) return
    store.setValue('bookBasketfrom', 1)
    void openPage('/pages/bookBasket/index')
  }

  const takeOff = recordStep({
    send: (listingId: string) =>
      send('/client/personalBookstore/listing/status', { listingId, status: 4, reason: '卖家主动下架' }),
    read: state.loadProduct,
    isDone: (listing) => isListingIn(listing, 'off'),
    done() {
      showToast('已下架', { icon: 'success' })
      return leave(500)
    },
  })
  const removeProduct = useAction(
    async () =>
      (await showModal({ title: '下架商品', content: '确认下架该商品？' })) &&
      (await takeOff(product.value!.id)),
  )

  async function editProduct() {
    if (loading.value || away.value || !owner.value) return
    const { id, singleBook } = product.value!
    editing.value = true
    const editor = singleBook ? '/pagesstudy/pages/editProduct' : '/pagesstudy/pages/publish'
    if (!(await openPage(editor, { id }))) editing.value = false
  }

  return {
    cannotBuy,
    purchaseDisabled,
    addCart,
    buyNow,
    contactSeller,
    openBookBasket,
    removeProduct,
    editProduct,
  }
}
