// A title as keepers read and write it.
import type { Amount } from '@/foundation/money'
import type { Sparse } from '@/foundation/records/sparse'
import { getData, post, postJson, success } from '@/foundation/request'
import { rowsOf } from '@/foundation/request/rowsOf'
import type { Code } from '@/foundation/status/orderStates'
import { coverPhotos, entryStatus, origins, seriesTypes } from './entryCodes'

interface CatalogueFields {
  id: string
  categoryId: string
  categoryName: string
  author: string
  publisher: string
  isbnCode: string
  fixedPrice: Amount
  page: Amount
  /** The volumes of a set that shares one ISBN. */
  bookNum: Amount
  allVolumeNumber: Amount
  nowVolumeNumber: Amount
  /** See `seriesTypes`. */
  seriesCompleteType: Code
  /** See `origins`. */
  origin: Code
  /** See `coverPhotos`. */
  frontImgRetakeType: Code
  /** See `entryStatus`. */
  status: Code
  smallImgId: string
  frontImgId: string
  /** The keeper's own photos, joined by commas. */
  managerImgId: string
  endImgId: string
  imgGroupId: string
  specification: Code
}

/** It carries more fields than these, which are sent back unread. */
export type CatalogueEntry = Sparse<CatalogueFields>

export const isSet = (entry?: CatalogueEntry) => String(entry?.seriesCompleteType) === seriesTypes.set
export const needsUpdate = (entry: CatalogueEntry) => String(entry.origin) === origins.toCorrect
export const needsNewCover = (entry: CatalogueEntry) =>
  String(entry.frontImgRetakeType) === coverPhotos.toRetake
export const lacksCover = (entry: CatalogueEntry) =>
  String(entry.status) === entryStatus.withoutCover && !entry.frontImgId

/** When each title was first read. */
const firstRead = new Map<CatalogueEntry['id'], number>()

/** The titles with this ISBN; undefined after a failure. */
export async function queryBookCategory(isbn: string) {
  const path = '/client/applet/bookCategory/queryBookCategory'
  const entries = rowsOf(await getData<CatalogueEntry[]>(path, { isbn }))
  for (const { id } of entries ?? []) if (!firstRead.has(id)) firstRead.set(id, Date.now())
  return entries
}

/** False for a title that was read before: one that is added later may have its name. */
export const mayBeNewSince = ({ id }: CatalogueEntry, time: number) => (firstRead.get(id) ?? time) >= time

const detail = '/client/applet/bookCategory/detail'

/** The title to be graded; undefined after a failure, and for a reply without a record. */
export async function entryToGrade(categoryId: string) {
  const reply = await post<CatalogueEntry>(detail, { categoryId })
  return (success(reply) && reply.data) || undefined
}

/** The title to be edited; null when there is none, undefined after a failure. */
export async function entryToEdit(categoryId: string) {
  const reply = await post<CatalogueEntry>(`${detail}?categoryId=${encodeURIComponent(categoryId)}`)
  return success(reply) ? (reply.data ?? null) : undefined
}

export const saveEntry = (saveType: 'add' | 'update', body: object) =>
  saveType === 'add'
    ? postJson('/client/applet/bookCategory/add', body)
    : postJson('/client/applet/bookCategory/update', body)
