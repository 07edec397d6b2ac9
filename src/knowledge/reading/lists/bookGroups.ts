import type { Sparse } from '@/foundation/records/sparse'
import { get } from '@/foundation/request'
import { rowsIn } from '@/foundation/request/rowsOf'

/** The user's notes on one title; notes without a book have no `categoryId`. */
export type BookGroup = Sparse<{
  categoryId: string
  categoryName: string
  categoryCount: number | string
  smallImgId: string
}>

/** Undefined when the reply holds no list. */
export async function queryBookGroups() {
  const reply = await get<BookGroup[]>('/client/bookNote/queryCurrentUserNoteCategory')
  return Array.isArray(reply.data) ? rowsIn(reply.data) : undefined
}

/** Puts all notes without a book into one group, which stands first. */
export function withUnlinkedFirst(groups: BookGroup[]): BookGroup[] {
  const categoryCount = groups
    .filter(({ categoryId }) => !categoryId)
    .reduce((sum, group) => sum + (Number(group.categoryCount) || 0), 0)
  return [
    { categoryId: '', categoryName: '未关联图书', categoryCount },
    ...groups.filter(({ categoryId }) => categoryId),
  ]
}
