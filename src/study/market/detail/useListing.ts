import { computed, ref, shallowRef } from 'vue'
import { latest } from '@/foundation/async/latest'
import { isLoggedIn } from '@/foundation/login/loginState'
import { getData, success, type Reply } from '@/foundation/request'
import { getStorage } from '@/phone/storage'
import { usePage } from '@/runtime/pages'
import type { Listing } from '@/shell/cards/studyListing'
import { getPublicStudy } from '../../shared/personalBookstore'
import { isOffShelf, mapBookstore, mapListing, type ShownListing, type ShownStudy } from './shownListing'

const notOnSale = '201002'
const notFound = '000006'

function isOwnListing({ sellerUserId }: ShownListing) {
  const userId = getStorage('userId') || getStorage('userMessage')?.userId
  return isLoggedIn() && !!userId && String(userId) === sellerUserId
}

/** The page's listing with its study, and whether it can be bought. */
export function useListing() {
  const page = usePage()
  const listingId = page.query.id ?? ''
  const ownerHint = page.query.owner === '1'

  const listing = shallowRef<ShownListing>()
  // Kept while it is read again, so that the study's name doesn't blink on a return to the page.
  const study = shallowRef<ShownStudy>()
  /** The region in which a buyer picks the goods up. */
  const pickupRegion = ref('')
  const loading = ref(false)
  const editing = ref(false)
  const unavailable = ref(false)
  const loadError = ref(listingId ? '' : '缺少商品信息')
  const galleryIndex = ref(0)

  const product = computed(() => listing.value && { ...listing.value, ...study.value })
  const owner = computed(() => !!listing.value && isOwnListing(listing.value))
  const productOffShelf = computed(() => !!product.value && (unavailable.value || isOffShelf(product.value)))
  /** Replies are dropped meanwhile; the next show loads again. */
  const away = computed(() => !page.visible || editing.value)

  function productLoadFailed(reply?: Reply & { resultDesc?: string | null }) {
    if (reply?.resultCode === notOnSale || reply?.resultCode === notFound) {
      unavailable.value = true
      loadError.value = listing.value ? '' : '商品已下架'
    } else loadError.value = reply?.resultDes || reply?.resultDesc || '商品暂不可查看，请稍后重试'
  }

  const ask = (path: string, status?: false) => getData<Listing>(path, { listingId, status }, 'wutip')
  const askPublic = (status?: false) => ask('/client/personalBookstore/listing/detail', status)

  /** A shared link still shows a listing that is no longer on sale. */
  async function askInAnyState() {
    const reply = await askPublic()
    if (reply.resultCode !== notOnSale || away.value) return reply
    unavailable.value = true
    return askPublic(false)
  }

  /** True when the reply's listing is now shown. */
  async function read(asked: ReturnType<typeof ask>) {
    loading.value = true
    const reply = await asked
    loading.value = false
    if (away.value) return false
    if (!success(reply) || !reply.data?.id) {
      // The "操作成功" of a reply without a listing explains nothing.
      productLoadFailed(success(reply) ? undefined : reply)
      return false
    }
    listing.value = mapListing(reply.data)
    unavailable.value = false
    return true
  }

  const newest = latest()
  async function loadBookstore(bookstoreId: string) {
    const reply = await newest(getPublicStudy(bookstoreId))
    if (!reply) return
    study.value = success(reply) ? mapBookstore(reply.data ?? {}) : undefined
    // The table of regions is large, and the page doesn't wait for it.
    const { pickupRegionName } = await import('../../common/pickupAddress')
    pickupRegion.value = pickupRegionName(reply.data?.bookstore)
  }

  /** Resolves with the listing once it is shown. */
  async function loadProduct(): Promise<ShownListing | undefined> {
    if (loading.value || editing.value || !listingId) return
    loadError.value = ''
    const asOwner = owner.value || (ownerHint && isLoggedIn())
    if (!(await read(asOwner ? ask('/client/personalBookstore/listing/myDetail') : askInAnyState()))) return
    galleryIndex.value = 0
    if (listing.value?.bookstoreId) await loadBookstore(listing.value.bookstoreId)
    return listing.value
  }

  return {
    listingId,
    product,
    pickupRegion,
    owner,
    productOffShelf,
    loading,
    editing,
    away,
    loadError,
    galleryIndex,
    loadProduct,
    productLoadFailed,
    /** Reads the listing once more before a purchase. */
    recheck: () => read(askPublic()),
  }
}

export type ListingState = ReturnType<typeof useListing>
