/*
 * Publishing runs as one chain: check that there are books, settle the delivery, check the
 * entries, upload the photos book by book, then send all listings in one request. The delivery
 * lives in the caller's `state.lastDeliveryModes`, where undefined means not loaded, null means
 * that it has to be set up, and a value lets the chain go on. Confirming a delivery stores it
 * there and starts the chain again. After a success a JSON snapshot of the entries is kept, so
 * that later edits can be told from what was sent.
 */
import { computed, ref } from 'vue'
import { useAction } from '@/foundation/async/useAction'
import { success } from '@/foundation/request'
import { hideLoading, showLoading, showToast } from '@/runtime/overlays'
import {
  bookstoreDeliveryPreference,
  deliverySaveFailure,
  saveDeliverySettings,
  type DeliveryPreference,
} from '../../../common/deliveryPreference'
import { uploadPhotos } from '../../../common/studyPhotos'
import { getMyStudy } from '../../../shared/personalBookstore'
import { buildBookListing } from '../form/listingBody'
import { publishListings } from '../form/listingRequests'
import type { PublishedProduct } from '../../shareCards/productShare'
import { booksRefusal } from './bookEntry'
import type { EntryState } from './pendingEntry'

/** Publishes the entered books with the study's default delivery, which is asked for when the study has none. */
export function usePublishBooks(state: EntryState, published: (books: PublishedProduct[]) => void) {
  const initialDeliverySetup = ref(false)
  const savedBooks = ref('')
  /** The entries were published and haven't changed since. */
  const entrySaved = computed(() => !!savedBooks.value && savedBooks.value === JSON.stringify(state.books))

  const loadDeliveryPreference = useAction(async () => {
    // Back to undefined first, so that a failed reload reads as "not loaded" instead of leaving an
    // outdated delivery in use.
    state.lastDeliveryModes = undefined
    const reply = await getMyStudy()
    if (success(reply) && reply.data) state.lastDeliveryModes = bookstoreDeliveryPreference(reply.data)
    else showToast('发货设置加载失败，请重试')
  })

  function ensureDeliveryPreference() {
    if (state.lastDeliveryModes === undefined) {
      void loadDeliveryPreference()
      showToast('请等待发货设置加载完成后重试')
    }
    // Only null opens the setup. For undefined the toast is already shown, and the caller stops on
    // the falsy result in both cases.
    initialDeliverySetup.value = state.lastDeliveryModes === null
    return state.lastDeliveryModes
  }

  const confirmDelivery = useAction(async (wanted: DeliveryPreference) => {
    const { choice } = await saveDeliverySettings(wanted)
    if (!choice) return showToast(deliverySaveFailure)
    state.lastDeliveryModes = choice
    void publishBooks()
  })

  const publishBooks = useAction(async () => {
    const { books } = state
    if (!books.length) return showToast('请先添加图书')
    const delivery = ensureDeliveryPreference()
    if (!delivery) return
    const refusal = booksRefusal(books)
    if (refusal) return showToast(refusal)

    showLoading('图片上传中')
    const listings = []
    for (const entry of books) {
      const imageIds = await uploadPhotos(entry.images)
      // One failed upload ends the whole run. No listing has been sent by then, since they go out
      // together after the loop.
      if (!imageIds) return hideLoading()
      listings.push(buildBookListing(entry, imageIds, delivery))
    }
    const created = await publishListings(listings)
    if (!created) return
    savedBooks.value = JSON.stringify(books)
    // `created` is matched by position and may be shorter than `books`: a book without its entry
    // keeps the typed name and price and gets an empty id.
    published(
      books.map(({ name, salePrice, cover }, index) => ({
        id: created[index]?.id ?? '',
        name: created[index]?.title || name || '未命名图书',
        price: created[index]?.salePrice || salePrice,
        cover,
      })),
    )
  })

  return { initialDeliverySetup, entrySaved, loadDeliveryPreference, confirmDelivery, publishBooks }
}
