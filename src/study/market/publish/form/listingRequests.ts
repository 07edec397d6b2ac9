import type { ShallowRef } from 'vue'
import { createdOnce } from '@/foundation/async/createdOnce'
import { encodeFields, getData, isAnswered, isLost, postJson, success, type Rows } from '@/foundation/request'
import { nextPage } from '@/foundation/request/paging'
import { rowsIn } from '@/foundation/request/rowsOf'
import { hideLoading, showLoading, showModal, showToast } from '@/runtime/overlays'
import type { Query } from '@/runtime/pages'
import { isListingIn, listingTypes, type Listing } from '@/shell/cards/studyListing'
import { listingImageIds } from '../../../common/listingRules'
import { isSoldOut } from './listingBody'

/** Why a listing is edited: it is a draft, it is restocked, or it goes on sale again after saving. */
export const editFlagsOf = (query: Query) => {
  const flag = (name: string) => (query.id && query[name] === '1' ? 1 : undefined)
  return { draft: flag('draft'), inventory: flag('inventory'), relist: flag('relist') }
}

type EditFlags = ReturnType<typeof editFlagsOf>

export const isSingleBook = ({ listingType }: Listing) =>
  (Number(listingType) || listingTypes.book) === listingTypes.book

const ownDetail = '/client/personalBookstore/listing/myDetail'

/** Undefined after any failure. */
export async function loadOwnListing(listingId: string) {
  const reply = await getData<Listing>(ownDetail, { listingId }, 'wutip')
  return success(reply) && reply.data?.id ? reply.data : undefined
}

type Sent = Pick<Listing, 'productImages'>

const pageSize = 100
const photosOf = (listing: Listing) => listingImageIds(listing).join()

/** A lost publication is found by its photos, whose ids no other listing has. */
async function findListings(sent: Sent[]) {
  for (let pageNum = 1; ;) {
    const reply = await getData<Rows<Listing>>('/client/personalBookstore/listing/my', { pageNum, pageSize })
    if (!success(reply)) return { ...reply, data: undefined }
    const rows = rowsIn(reply.data)
    const found = sent.map((listing) => rows.find((row) => photosOf(row) === photosOf(listing)))
    const next = nextPage(reply.data, rows, pageNum, pageSize)
    if (found.some(Boolean) || next <= pageNum)
      return { ...reply, data: found.some(Boolean) ? found : undefined }
    pageNum = next
  }
}

const sendListings = createdOnce(
  async (listings: Sent[]) => {
    showLoading('发布中')
    const body = { draft: false, listings }
    return postJson<(Listing | null | undefined)[]>(
      '/client/personalBookstore/listing/publish',
      body,
      'organizeNo',
    )
  },
  findListings,
  // `mayRepeat` asks about each listing.
  { repeatable: true },
)

/** The photos of what was published: they tell a listing also among new ones and after a correction. */
const published = new Set<string>()

async function mayRepeat(listings: Sent[]) {
  const again = listings.filter((listing) => published.has(photosOf(listing))).length
  if (!again) return true
  hideLoading()
  const which = again < listings.length ? `其中${again}件` : ''
  return showModal({ title: '提示', content: `${which}已提交过，仍要再次提交？`, confirmText: '仍要提交' })
}

/** The created listings in the order sent, as far as the reply names them; undefined after a failure. */
export async function publishListings(listings: Sent[]) {
  if (!(await mayRepeat(listings))) return
  const reply = await sendListings(listings)
  hideLoading()
  if (!success(reply)) return
  for (const listing of listings) published.add(photosOf(listing))
  return Array.isArray(reply.data) ? reply.data : []
}

/**
 * Saves an edit and, when asked, puts the listing on sale again. True when all of it is done. `stored` is the listing as
 * it was last read: what has been sold since stays sold.
 */
export async function saveListing(
  stored: ShallowRef<Listing | undefined>,
  bodyOf: (listing: Listing) => { id?: string | null; stock: number },
  { draft, relist }: EditFlags,
) {
  const write = async (path: string, fields = {}) => success(await postJson(path, fields, 'organizeNo'))

  async function save() {
    const opened = stored.value ?? {}
    const reply = await getData<Listing>(ownDetail, { listingId: opened.id }, 'wutip')
    if (isLost(reply)) return void showToast(reply.resultDes ?? '')
    if (!isAnswered(reply)) return false
    // The server may say nothing new of it.
    const listing = success(reply) && reply.data?.id ? reply.data : opened
    if (isSoldOut(listing) && !isSoldOut(opened)) return void showToast('商品已售出，修改未保存')
    const body = bodyOf(listing)
    if (!(await write('/client/personalBookstore/listing/update', body))) return false
    stored.value = { ...listing, stock: body.stock }
    // Already on sale: an earlier try has arrived whose answer was lost.
    if (!relist || isListingIn(listing, 'selling')) return true
    const onSale = encodeFields({ listingId: body.id, status: 1 })
    return write(`/client/personalBookstore/listing/status?${onSale}`)
  }

  const saved = !!(await save())
  hideLoading()
  if (saved) showToast(relist ? '已重新上架' : draft ? '发布成功' : '修改成功', { icon: 'success' })
  return saved
}
