import { computed, onBeforeUnmount, shallowReactive, watch } from 'vue'
import { getData, success, type Rows } from '@/foundation/request'
import { rowsIn } from '@/foundation/request/rowsOf'
import { store } from '@/foundation/store'
import {
  mapMarketListing,
  productMarketGroups,
  type MarketProduct,
  type StudyListing,
} from '@/shell/cards/studyListing'

type Group = (typeof productMarketGroups)[number]

async function newestOf({ key, listingTypes }: Group) {
  const asked = { listingGroup: key === 'books' ? 'books' : 'toys', sort: 'newest', pageNum: 1, pageSize: 6 }
  const reply = await getData<Rows<StudyListing>>('/client/personalBookstore/listing/market', asked, 'wutip')
  return (success(reply) ? rowsIn(reply.data) : [])
    .filter(({ id, listingType }) => id && listingTypes.some((type) => type === Number(listingType)))
    .map(mapMarketListing)
}

/** The newest listings of the personal studies, a section for each market group that has some. */
export function useSellerProducts() {
  const sellerProducts = shallowReactive<Record<string, MarketProduct[]>>({})
  let sellerProductRequestId = 0
  let underway: Promise<unknown> | undefined

  // The shown cards stay while new ones load, or the board below them would jump at every return.
  async function getSellerProducts() {
    const own = ++sellerProductRequestId
    await (underway = Promise.all(
      productMarketGroups.map(async (group) => {
        const items = await newestOf(group)
        if (own === sellerProductRequestId) sellerProducts[group.key] = items
      }),
    ))
    if (own === sellerProductRequestId) underway = undefined
  }

  watch(() => store.loginStatus, getSellerProducts)
  onBeforeUnmount(() => sellerProductRequestId++)

  const sellerSections = computed(() =>
    productMarketGroups
      .map((group) => ({ ...group, items: sellerProducts[group.key] ?? [] }))
      .filter(({ items }) => items.length),
  )

  /** Joins a load that is under way. */
  const loadSellerProducts = () => underway ?? getSellerProducts()

  return { sellerSections, loadSellerProducts }
}
