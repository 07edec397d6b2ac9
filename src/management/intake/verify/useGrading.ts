import { computed, reactive, ref, shallowRef } from 'vue'
import { useAction } from '@/foundation/async/useAction'
import { useLastTap } from '@/foundation/async/useLastTap'
import type { Code } from '@/foundation/status/orderStates'
import { showToast } from '@/runtime/overlays'
import { isInternal } from '../../common/pavilionContext'
import { entryToGrade, isSet, queryBookCategory, type CatalogueEntry } from '../catalogue/catalogueEntry'
import { toAddLike, toCorrect } from '../catalogue/sameOptions'
import { scanIsbn, useTitleLookup, type Found } from '../catalogue/useTitleLookup'
import type { QualifiedRow } from './checkRows'
import { finenessOf, finenessTypes, gradeOf, gradeRefusal } from './grades'

/** What the grading form opens with: a title that was looked up, or a row to be corrected. */
export type ScanOptions = QualifiedRow & {
  showTips?: boolean
  /** The title has just been saved in the catalogue; the copy starts with its photos. */
  setImages?: boolean
}

interface Host {
  options: ScanOptions
  isEdit: boolean
  shareBookFreeType: Code
  save: (row: QualifiedRow, scansOn: boolean) => void
  close: () => void
  /** The book in the form no longer takes the place of the row that was opened. */
  startAnew: () => void
}

/** A title as the start of a row that isn't stored yet. */
export const rowOf = (entry: CatalogueEntry): QualifiedRow => ({ ...entry, categoryId: entry.id, id: '' })

export function useGrading({ options, isEdit, shareBookFreeType, ...host }: Host) {
  const usedOnly = isInternal()
  /** The title that is graded, with the copy's photos as its `managerImgId`. */
  const book = shallowRef<QualifiedRow>()
  /** Until the title has been read again, the form shows what the page knows of it. */
  const opening = ref<'loading' | 'failed'>()
  const grade = reactive(gradeOf(options, usedOnly))
  const showTips = ref(!!options.showTips)
  let pageQuality = String(options.pageQuality || '1')
  /** An addition to the catalogue was begun and hasn't led to a book yet. */
  let adding = false

  async function readOpened(): Promise<QualifiedRow | undefined> {
    if (!options.categoryId) {
      const first = (await queryBookCategory(options.isbnCode ?? ''))?.[0]
      if (opening.value) showTips.value = isSet(first)
      return first && { ...rowOf(first), managerImgId: '' }
    }
    const entry = await entryToGrade(options.categoryId)
    const managerImgId = ((isEdit || options.setImages) && options.managerImgId) || ''
    return (
      entry && {
        ...entry,
        categoryId: entry.categoryId || options.categoryId,
        id: options.id ?? '',
        managerImgId,
      }
    )
  }

  async function open() {
    opening.value = 'loading'
    const opened = await readOpened()
    // Another book may have been scanned meanwhile.
    if (!opening.value) return
    book.value = opened
    opening.value = opened ? undefined : 'failed'
  }

  function take({ entry, likeFirst, chosen, saved }: Found) {
    const withCover = saved || (chosen && adding && likeFirst)
    book.value = { ...rowOf(entry), managerImgId: (withCover && entry.smallImgId) || '' }
    opening.value = undefined
    const corrected = !!saved?.resetImg
    if (saved) showTips.value = corrected && isSet(entry)
    if (saved && !corrected) host.startAnew()
    if (chosen || (saved && !corrected)) adding = false
  }

  const lookup = useTitleLookup('scanPage', take)
  const closeSoon = useLastTap(500, host.close)

  const scan = useAction(async () => {
    closeSoon.drop()
    const isbn = await scanIsbn()
    if (!isbn) return closeSoon()
    Object.assign(grade, gradeOf({}, usedOnly))
    pageQuality = '1'
    showTips.value = false
    opening.value = undefined
    // Should the lookup fail, the book before must not be saved in place of the scanned one.
    book.value = undefined
    void lookup.lookUp(isbn)
  })

  function chooseType(type: string) {
    grade.secondHandFinenessType = type
    if (type !== finenessTypes.sealed) return
    grade.appearance = '1'
    pageQuality = '1'
  }

  /** The book that the buttons act on; none while the next one is looked up. */
  const ready = computed(() => (lookup.looking ? undefined : book.value))

  function save(scansOn: boolean) {
    const graded = ready.value
    if (!graded) return
    const refusal = gradeRefusal(grade, shareBookFreeType, scansOn)
    if (refusal) return showToast(refusal.text, refusal)
    // A book is handed over once, whatever becomes of the next scan.
    book.value = undefined
    const depreciationRate = String(options.depreciationRate || '0.9')
    host.save(
      { ...graded, ...grade, depreciationRate, pageQuality, secondHandFineness: finenessOf(grade) },
      scansOn,
    )
    if (scansOn) void scan()
  }

  function addToSeries(like?: QualifiedRow) {
    adding = true
    if (like) lookup.openForm(toAddLike(like.isbnCode ?? '', like.categoryId, true))
    else lookup.addLikeFirst()
  }

  /** A title that was added but can't be read again must not leave the book before in the form. */
  async function sameSave(isbn: string) {
    const corrected = lookup.sameOptions?.resetImg
    if (!(await lookup.sameSave(isbn)) && !corrected) book.value = undefined
  }

  const correct = ({ isbnCode, categoryId }: QualifiedRow) =>
    lookup.openForm(toCorrect(isbnCode ?? '', categoryId))

  void open()
  return {
    shown: computed(() => (opening.value ? options : ready.value)),
    ready,
    opening,
    grade,
    showTips,
    usedOnly,
    lookup,
    open,
    scan,
    chooseType,
    save,
    addToSeries,
    correct,
    sameSave,
  }
}
