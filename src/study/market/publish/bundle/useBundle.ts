/*
 * Runs the bundle page in one of two modes, decided by the `id` in its query. With an id the
 * stored listing is loaded into the form and publishing saves over it; without one a delivery is
 * looked up and publishing creates a listing. Both modes share the form check and the photo
 * upload. `stored` is also the sign that loading has succeeded: until it is set, an edit can't be
 * sent.
 */
import { reactive, ref, shallowRef } from 'vue'
import { useAction } from '@/foundation/async/useAction'
import { useLeaving } from '@/foundation/navigation/useLeaving'
import { givesUp, staysWhileSending, useUnsaved } from '@/foundation/navigation/useUnsaved'
import { hideLoading, showLoading, showToast } from '@/runtime/overlays'
import { onLoad, onShareAppMessage, onShow, replacePage, topPage, usePage } from '@/runtime/pages'
import type { Listing } from '@/shell/cards/studyListing'
import { uploadPhotos } from '../../../common/studyPhotos'
import { buildBundleListing } from '../form/listingBody'
import {
  editFlagsOf,
  isSingleBook,
  loadOwnListing,
  publishListings,
  saveListing,
} from '../form/listingRequests'
import { productShare, type PublishedProduct } from '../../shareCards/productShare'
import { blankItem, bundleFormOf, bundleRefusal, emptyBundleForm, ofKind } from './bundleForm'
import { useBundleDelivery } from './useBundleDelivery'

/** A new bundle, or with the page's `id` a stored one that is edited. */
export function useBundle() {
  const page = usePage()
  const leave = useLeaving()
  const { id } = page.query
  const flags = editFlagsOf(page.query)
  const form = reactive(emptyBundleForm())
  // `saveListing` replaces this after a successful update, so a retry after a failed relisting
  // starts from the stock just written.
  const stored = shallowRef<Listing>()
  const hasFailed = ref(false)
  const saved = ref(false)
  const successVisible = ref(false)
  let publishedProduct: PublishedProduct | undefined
  const { isDeliveryKnown, chooseDelivery, loadBundleDeliveryPreference } = useBundleDelivery(form)

  const loadEditingListing = useAction(async () => {
    if (!id) return
    showLoading('加载中')
    const listing = await loadOwnListing(id)
    hideLoading()
    hasFailed.value = !listing
    // The page may have been left or covered during the request, so the toast is shown only while
    // it is on top.
    if (!listing) return topPage() === page && showToast('商品信息加载失败，请返回重试')
    // A single book is edited on another page, which receives the same id and flags. This page
    // counts as failed only if it can't be replaced.
    if (isSingleBook(listing)) {
      hasFailed.value = !(await replacePage('/pagesstudy/pages/editProduct', { id, ...flags }))
      return
    }
    Object.assign(form, bundleFormOf(listing))
    stored.value = listing
  })

  const publishBundle = useAction(async () => {
    const refusal = id && !stored.value ? '请等待商品信息加载完成' : bundleRefusal(form)
    if (refusal) return showToast(refusal)
    // Only a new bundle waits for the lookup; an edit has its delivery from the stored listing.
    if (!id && !isDeliveryKnown()) {
      void loadBundleDeliveryPreference()
      return showToast('请等待发货方式加载完成后重试')
    }
    showLoading('图片上传中')
    const imageIds = await uploadPhotos(form.images)
    if (!imageIds) return hideLoading()
    // The loading overlay needs no hiding here or below: `publishListings` and `saveListing` both
    // do that.
    if (!id) return publish(buildBundleListing(form, imageIds))
    showLoading('发布中')
    // The body is built in a callback because `saveListing` reads the listing afresh, and stock
    // and coupon setting have to come from that newer reading.
    saved.value = await saveListing(stored, (listing) => buildBundleListing(form, imageIds, listing), flags)
    if (saved.value) void leave(700)
  })

  const publishing = publishBundle.busy
  const isSaved = () => saved.value || successVisible.value
  // Nothing is reported as unsaved while an edit is still loading or after a success.
  useUnsaved(
    // The delivery is filled in by itself.
    () =>
      (id && !stored.value) || isSaved() ? undefined : [{ ...form, deliveryModes: '' }, publishing.value],
    async () => (publishing.value ? staysWhileSending() : givesUp()),
  )

  async function publish(body: object) {
    const created = await publishListings([body])
    // Only undefined is a failure. An empty list still counts as published, and the typed title
    // and price then fill the gaps.
    if (!created) return
    publishedProduct = {
      id: created[0]?.id ?? '',
      name: created[0]?.title || form.bundleTitle,
      price: created[0]?.salePrice || form.salePrice,
      cover: form.images[0]?.url ?? '',
    }
    successVisible.value = true
  }

  // Condition, original price and delivery are kept for the next bundle. The kind stays too, but
  // its tags and quantity are reset.
  const continuePublish = () => Object.assign(form, blankItem(), ofKind(form.bundleTypeIndex))

  onLoad(() => loadEditingListing())
  // Showing the page again retries a failed lookup; once a delivery is settled the call returns at
  // once.
  onShow(() => id || loadBundleDeliveryPreference())
  onShareAppMessage(() => productShare(publishedProduct ?? { price: form.salePrice }))

  return {
    form,
    flags,
    stored,
    hasFailed,
    saved,
    successVisible,
    chooseDelivery,
    loadEditingListing,
    publishBundle,
    continuePublish,
  }
}
