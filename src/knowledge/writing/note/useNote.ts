import { reactive, ref, watch } from 'vue'
import { imageIds } from '@/foundation/format/images'
import { mul, type Amount } from '@/foundation/money'
import { getData, type Rows } from '@/foundation/request'
import { canshu } from '@/foundation/request/parameters'
import { rowsOf } from '@/foundation/request/rowsOf'
import type { LocalFile } from '@/phone/pictures'
import { getStorage } from '@/phone/storage'
import { showLoading } from '@/runtime/overlays'
import { onLoad, replacePage, usePage } from '@/runtime/pages'
import { noteDetail, type BookNote } from '../../shared/bookNote'
import type { LinkedTitle } from '../../shared/linkedTitle'
import { uploadAll } from '../../shared/writing/pictures'
import { lookUpTitle, onTitleChosen } from '../common/titles'
import { useOpening } from '../../shared/writing/useOpening'
import { savePost, usePublishing } from '../../shared/writing/usePublishing'
import { useVisibility } from '../../shared/writing/useVisibility'
import type { Attachment } from './attachment'
import { isDrawnCover } from './defaultCover'

/** In place of a title's name: it has no catalogue record yet, or was unlinked. Never sent. */
export const unnamed = 'zanwu'

const noAttachment = {
  fileId: '',
  filepath: '',
  fileName: '',
  paymentType: '' as 1 | 2 | '',
  downloadAmount: '' as Amount,
}

/**
 * The reading note being written: its loading, its title, its attachment and its way to the server. `revise` leads
 * back to the text after it was refused.
 */
export function useNote(revise: () => unknown) {
  const { query, isReopened } = usePage()
  const { id, from, categoryId, isNeedClearStorage } = query
  const note = reactive({ title: '', comment: '', ...noAttachment, ...({} as LinkedTitle) })
  const pictures = ref<string[]>([])
  /** The title is that of the last note, and nobody has chosen it for this one. */
  const isLastTitle = ref(false)
  const oreNoteExtractionRate = ref<number>()
  const { visibility, takeVisibility } = useVisibility()
  /** The attachment's local file, until it has been uploaded. */
  let unsent: string | undefined

  const { saving, screened, publish } = usePublishing({
    id,
    from,
    firstType: 'notes',
    revise,
    next: (chuanid) => replacePage('/pageshome/pages/noteDetail', { chuanid }),
  })

  const opening = useOpening(id, async (id) => {
    const record = (await noteDetail(id)).data
    if (!record) return false
    const title = await lookUpTitle(record.categoryId)
    const linked = title ? { booksImg: title.booksImg, author: title.author } : { categoryName: unnamed }
    Object.assign(note, record, linked, { comment: record.comment ?? '' })
    pictures.value = imageIds(record.imageId)
    takeVisibility(record)
    void followText()
    return true
  })

  /** A cover that the app drew shows the text, and is drawn anew when that changes. */
  async function followText() {
    const { comment } = note
    const [cover] = pictures.value
    if (!cover || !(await isDrawnCover(cover))) return
    const drop = () => void (pictures.value = pictures.value.filter((id) => id !== cover))
    if (note.comment === comment) watch(() => note.comment, drop, { once: true })
    else drop()
  }

  onTitleChosen((title) => {
    Object.assign(note, title)
    isLastTitle.value = false
  })
  onLoad(() => {
    // Another one may have been chosen before the phone opened the page anew.
    if (categoryId && !getStorage('bookReviewShu')) void linkGivenTitle()
    void readFeeRate()
    // After a reload another one may have been chosen, or none.
    if (!id && isNeedClearStorage === undefined && !isReopened) void linkLatestTitle()
  })

  async function linkGivenTitle() {
    Object.assign(note, (await lookUpTitle(categoryId)) ?? { categoryId, categoryName: unnamed })
  }

  async function linkLatestTitle() {
    const fields = { pageNum: 1, pageSize: 1, queryType: '', noteType: 1, categoryId: '', regionId: 3 }
    const last = rowsOf(await getData<Rows<BookNote>>('/client/bookNote/queryCurrentUserNote', fields))?.[0]
    // Only a default: it never replaces a title that was given, chosen or unlinked.
    if (!last?.categoryName || categoryId || note.categoryName !== undefined) return
    const { author, categoryName } = last
    Object.assign(note, { author, categoryName, categoryId: last.categoryId, booksImg: '' })
    isLastTitle.value = true
  }

  async function readFeeRate() {
    const rate = (await canshu('oreNoteExtractionRate')).data?.oreNoteExtractionRate
    if (Number.isFinite(parseFloat(rate ?? ''))) oreNoteExtractionRate.value = mul(rate, 100)
  }

  function unlink() {
    Object.assign(note, { categoryName: unnamed, categoryId: '', booksImg: '', author: '' })
    isLastTitle.value = false
  }

  function attach(attachment?: Attachment, file?: LocalFile) {
    Object.assign(note, noAttachment, attachment)
    unsent = file?.path
  }

  async function send(imageId: string) {
    if (unsent) {
      showLoading('上传中')
      const [fileId] = await uploadAll([unsent])
      if (!fileId) return
      note.fileId = fileId
      unsent = undefined
    }
    const body = {
      ...note,
      ...visibility,
      imageId,
      categoryName: note.categoryName === unnamed ? '' : note.categoryName,
      booksImg: note.booksImg?.split(/=(.*)/)[1] ?? '',
    }
    if (await screened(body.comment)) return savePost('bookNote', body, id)
  }

  return {
    note,
    isLastTitle,
    pictures,
    visibility,
    oreNoteExtractionRate,
    opening,
    saving,
    unlink,
    attach,
    publish,
    send,
  }
}
