/*
 * Turns a tab and the follow filter into the requests that fill the circle's feed, with their page
 * size and, for one case, a sort order. A tab with `only` keeps one of the six sources; the others
 * keep them all.
 */
import { momentOf } from '@/foundation/format/dates'
import type { PostQuery, PostRow, PostSource, PostType } from '../shared/postRows'

/** The `queryType` of "热门"; reviews have another. */
const hot = 4

/** `only`: the one kind that the tab shows. */
export const findHeaderTab: { name: string; queryType: string | number; only?: PostType }[] = [
  { name: '点赞', queryType: 2 },
  { name: '热门', queryType: hot },
  { name: '最新', queryType: '' },
  { name: '笔记', queryType: 'notes', only: 'notes' },
  { name: '书评', queryType: 'reviewwrite', only: 'review' },
  { name: '随拍', queryType: 'picture', only: 'picture' },
]

export const newestTab = 2

/**
 * A time that can't be read counts as 0, so its row sorts last and the comparison never meets NaN.
 */
const created = (row: PostRow) => momentOf(row.createTime) || 0

/** What the circle asks for under a tab; `tags` narrows the booklists. */
export function circleQuery(tab: number, following: boolean, tags: string): PostQuery<PostRow> {
  // `tab` must be an index of `findHeaderTab`; any other number throws here.
  const { queryType, only } = findHeaderTab[tab]!
  const source = (type: PostType, record: string, fields: object): PostSource => ({
    type,
    path: `/client/${record}/query`,
    fields: { queryType, ...fields, ...(following && { followUserFlag: true }) },
  })
  // A source's own fields are spread after `queryType` and replace it: under "热门" reviews send 1,
  // the rest 4.
  const all = [
    source('notes', 'bookNote', { noteType: 1 }),
    source('review', 'bookReviews', queryType === hot ? { queryType: 1 } : {}),
    source('write', 'bookNote', { noteType: 2 }),
    source('picture', 'bookNote', { noteType: 3 }),
    source('shuzhai', 'bookNote', { noteType: 4 }),
    source('shudan', 'bookList', { tags }),
  ]
  return {
    sources: all.filter(({ type }) => !only || type === only),
    pageSize: 5,
    order: tab === newestTab && !following ? (one, other) => created(other) - created(one) : undefined,
  }
}
