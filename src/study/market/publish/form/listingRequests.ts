import { encodeFields, getData, postJson, success } from '@/foundation/request'
import { hideLoading, showLoading, showToast } from '@/runtime/overlays'
import type { Query } from '@/runtime/pages'
import type { Listing } from '@/shell/cards/studyListing'

/** Why a listing is edited: it is a draft, it is restocked, or it goes on sale again after saving. */
export const editFlagsOf = (query: Query) => {
  const flag = (name: string) => (query.id && query[name] === '1' ? 1 : undefined)
  return { draft: flag('draft'), inventory: flag('inventory'), relist: flag('relist') }
}

type EditFlags = ReturnType<typeof editFlagsOf>

export const isSingleBook = ({ listingType }: Listing) => (Number(listingType) || 1) === 1

/** Undefined after any failure. */
export async function loadOwnListing(listingId: string) {
  const reply = await getData<Listing>('/client/personalBookstore/listing/myDetail', { listingId }, 'wutip')
  return success(reply) && reply.data?.id ? reply.data : undefined
}

/** The created listings in the order sent, as far as the reply names them; undefined after a failure. */
export async function publishListings(listings: object[]) {
  showLoading('发布中')
  const body = { draft: false, listings }
  const reply = await postJson<(Listing | null)[]>(
    '/client/personalBookstore/listing/publish',
    body,
    'organizeNo',
  )
  hideLoading()
  if (success(reply)) return Array.isArray(reply.data) ? reply.data : []
}

/** Saves an edit and, when asked, puts the listing on sale again. True when all of it is done. */
export async function saveListing(body: { id?: string | null }, { draft, relist }: EditFlags) {
  const write = async (path: string, fields = {}) => success(await postJson(path, fields, 'organizeNo'))
  const onSale = encodeFields({ listingId: body.id, status: 1 })
  const saved =
    (await write('/client/personalBookstore/listing/update', body)) &&
    (!relist || (await write(`/client/personalBookstore/listing/status?${onSale}`)))
  hideLoading()
  if (saved) showToast(relist ? '已重新上架' : draft ? '发布成功' : '修改成功', { icon: 'success' })
  return saved
}
