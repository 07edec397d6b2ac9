/*
 * Looks for a delivery by walking through the owner's listings page by page, then asks for the
 * study's default. The search races against a time limit, and its result is dropped if the owner
 * chooses first or the page closes. `settled` is set by the first choice, found or made by hand,
 * and keeps later loads from searching again.
 */
import { useAction } from '@/foundation/async/useAction'
import { wait } from '@/foundation/async/wait'
import { getData, success, type Rows } from '@/foundation/request'
import { nextPage } from '@/foundation/request/paging'
import { rowsIn } from '@/foundation/request/rowsOf'
import { showToast } from '@/runtime/overlays'
import { onUnload } from '@/runtime/pages'
import type { Listing } from '@/shell/cards/studyListing'
import {
  bookstoreDeliveryPreference,
  emptyDeliveryPreference,
  publishedBundleDeliveryPreference,
  type DeliveryPreference,
} from '../../../common/deliveryPreference'
import { getMyStudy } from '../../../shared/personalBookstore'
import type { BundleForm } from './bundleForm'

const pageSize = 20
const timeLimit = 15_000

/** That of the owner's earlier bundles, else the study's default, else free shipping; undefined after a failure. */
async function findDelivery(isWanted: () => boolean) {
  for (let pageNum = 1; ;) {
    const reply = await getData<Rows<Listing>>(
      '/client/personalBookstore/listing/my',
      { pageNum, pageSize },
      'wutip',
    )
    // Asked after each page, so that a search nobody waits for any longer requests no further one.
    if (!success(reply) || !isWanted()) return
    const rows = rowsIn(reply.data)
    const found = publishedBundleDeliveryPreference(rows)
    if (found) return found
    const next = nextPage(reply.data, rows, pageNum, pageSize)
    // A next number that isn't higher means the last page, and stopping here also keeps the loop
    // from running forever.
    if (next <= pageNum) break
    pageNum = next
  }
  const reply = await getMyStudy()
  if (success(reply)) return bookstoreDeliveryPreference(reply.data) ?? emptyDeliveryPreference()
}

/** The delivery that a new bundle starts with. A choice of the owner wins over whatever is found later. */
export function useBundleDelivery(form: BundleForm) {
  let settled = false
  let closed = false
  onUnload(() => (closed = true))

  function chooseDelivery(choice: DeliveryPreference) {
    settled = true
    form.deliveryModes = choice
  }

  const loadBundleDeliveryPreference = useAction(async () => {
    if (settled) return
    let running = true
    const isWanted = () => running && !settled && !closed
    const choice = await Promise.race([findDelivery(isWanted), wait(timeLimit)])
    // A choice made during the wait, or a closed page, ends this silently, without a toast.
    if (!isWanted()) return
    // Losing the race doesn't cancel the search. This makes its next `isWanted` check fail, so
    // that it stops.
    running = false
    if (choice) chooseDelivery(choice)
    else showToast('发货方式加载失败，请手动选择或重试')
  })

  return { isDeliveryKnown: () => settled, chooseDelivery, loadBundleDeliveryPreference }
}
