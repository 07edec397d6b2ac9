import { getData, postJson, success, type Rows } from '@/foundation/request'
import { rowsOf } from '@/foundation/request/rowsOf'
import type { Sparse } from '@/foundation/records/sparse'
import { membershipStatus } from './membershipStatus'

/** A group of users that can own pavilions, share books as one sharer and keep a money account. */
export interface UserOrganize {
  id: string
  organizeName: string
  /** An id of `organizeTypes`. */
  organizeType: string | number
  /** 1 it has or prepares a reading room, 2 it has none */
  buildWarehouseType: number
  logo: string
  /** Of the person who created it. */
  realName: string
  contactPhone: string
  /** Image ids joined by commas. */
  backImage: string
  introduction: string
  /** Only in search results; a `membershipStatus`, read it with `relationOf`. */
  relationStatus?: number | string
}

export type Organize = Sparse<UserOrganize>

export const organizeTypes = [
  { id: '1', name: '社区', icon: 'i-tabler-building-community' },
  { id: '2', name: '学校', icon: 'i-tabler-school' },
  { id: '3', name: '企业', icon: 'i-tabler-buildings' },
  { id: '4', name: '书店/书屋', icon: 'i-tabler-books' },
  { id: '5', name: '咖啡/茶馆', icon: 'i-tabler-coffee' },
  { id: '6', name: '政府单位', icon: 'i-tabler-building-bank' },
  { id: '7', name: '其它', icon: 'i-tabler-category' },
]

export const organizeTypeName = (type?: Organize['organizeType']) =>
  organizeTypes.find(({ id }) => id === String(type))?.name ?? ''

export type Relation = 'outside' | 'waiting' | 'member'

const relations: Partial<Record<string, Relation>> = {
  [membershipStatus.inReview]: 'waiting',
  [membershipStatus.member]: 'member',
}

/** Those who were rejected may apply again like anybody else. */
export const relationOf = (row?: Organize) => relations[String(row?.relationStatus)] ?? 'outside'

/** What the user is to an organisation; undefined when it could not be read. */
export async function queryRelation(id?: string | null) {
  const rows = rowsOf(await getData<Rows<Organize>>('/client/userOrganize/query', { id }))
  return rows && relationOf(rows[0])
}

/** Undefined when it could not be read. */
export async function organizeDetail(id?: string) {
  return (await getData<Organize>('/client/userOrganize/detail', { id })).data ?? undefined
}

/** The server takes the whole record, so it must be one that was loaded. */
export const updateOrganize = async (record: Organize) =>
  success(await postJson('/client/userOrganize/update', record))
