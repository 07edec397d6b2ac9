import { parseRecord } from '@/foundation/format/json'
import type { Query } from '@/runtime/pages'
import { bookTypes, titleOfScene, type BookType } from '@/foundation/records/bookCategory'

/** With what the book page was opened. */
export interface Entry {
  /** The title; empty until a scanned copy has told it. */
  id: string
  booktype: BookType
  /** The title is shown as it stands in one pavilion; type 4 lends to the members of an organisation only. */
  findBooks: boolean
  findwarehouseCode: string
  findwarehouseType: string | number
  /** 1: opened by a shared link or a scan, so the way back leads to the home tab. */
  scene: 0 | 1
  /** Opened by the code of a copy or a title. */
  isScanBook: boolean
  /** A used copy that is bought now is one that the reader holds in the hand. */
  isSecondScanCode: boolean
  /** Opened by any scan: the reader may go on scanning. */
  isHaveScanAgain: boolean
  /** The scanned copy. */
  shuahaoid: string
  /** Opened from its series, which needs no showing again. */
  serieschuan: boolean
  /** Copies that are lent free come first. */
  isFreeBook: boolean
  /** The page shows one full list only: all reviews, all notes, or the copies in nearby pavilions. */
  bookpinMore: boolean
  noteReadMore: boolean
  bankPageShow: boolean
  /** The query of the first opening: the pages of the full lists get it. */
  falai: Query
}

const modes = ['bookpinMore', 'noteReadMore', 'bankPageShow'] as const

function bookTypeOf(text?: string): BookType {
  return Object.values(bookTypes).find((type) => type === Number(text)) ?? bookTypes.loan
}

/** What follows "scene=" in the address on a copy's label. */
const copyOfLabel = (label = '') => /scene=(.*)/s.exec(label)?.[1] ?? ''

function subjectOf(query: Query): Partial<Entry> {
  const { id, scene, from, warehouseCode = '', warehouseType = '' } = query
  if (id)
    return {
      id,
      booktype: bookTypeOf(query.booktype),
      findBooks: 'findBooks' in query,
      findwarehouseCode: warehouseCode,
      findwarehouseType: warehouseType,
      scene: 'from' in query ? 1 : 0,
      isHaveScanAgain: 'isHaveScanAgain' in query,
      serieschuan: 'serieschuan' in query,
    }
  const scanned = { isScanBook: true, isSecondScanCode: true, isHaveScanAgain: true }
  if (scene) {
    // Ids of copies hold "000"; the codes of titles hardly ever do.
    const subject = scene.includes('000') ? { shuahaoid: scene } : { id: titleOfScene(scene) }
    return { ...scanned, ...subject, scene: from === undefined || from === 'scanCode' ? 1 : 0 }
  }
  const shuahaoid = copyOfLabel(query.q)
  return shuahaoid ? { ...scanned, shuahaoid, scene: 1 } : {}
}

/** Reads the page's query. A page that shows one full list gets that of the page from which it was opened. */
export function readEntry(given: Query): Entry {
  const mode = { bookpinMore: false, noteReadMore: false, bankPageShow: false }
  for (const name of modes) mode[name] = name in given
  const falai = (Object.values(mode).includes(true) && parseRecord<Query>(given.falai)) || given
  return {
    id: '',
    booktype: bookTypes.loan,
    findBooks: false,
    findwarehouseCode: '',
    findwarehouseType: '',
    scene: 0,
    isScanBook: false,
    isSecondScanCode: false,
    isHaveScanAgain: false,
    shuahaoid: '',
    serieschuan: false,
    isFreeBook: falai.isFreeBook === '1',
    falai,
    ...mode,
    ...subjectOf(falai),
  }
}
