import { imageAddress, imageIds, type ImageValue } from '@/foundation/format/images'
import { getData, success, type Reply, type Rows } from '@/foundation/request'
import { nextPage } from '@/foundation/request/paging'
import { rowsIn } from '@/foundation/request/rowsOf'
import type { BookList } from '@/knowledge/shared/bookList'
import type { BookNote } from '@/knowledge/shared/bookNote'
import type { BookReviews } from '@/knowledge/shared/bookReviews'

/** A reader's post of any kind. `show`: its menu is open; `setIndex`: its place among the posts of its kind. */
export type KnowledgeRow = { show: boolean; setIndex: number } & (
  | (BookNote & { type: 'notes' | 'write' })
  | (BookList & { type: 'shudan' })
  | (BookReviews & { type: 'review' })
)

export type KnowledgeType = KnowledgeRow['type']

/** Each kind has ids of its own, which may meet in one list. */
export const keyOf = ({ type, id }: KnowledgeRow) => `${type} ${id}`

const notes = '/client/bookNote/queryCurrentUserNote'

const sources: Record<KnowledgeType, [path: string, fields?: object]> = {
  notes: [notes, { noteType: 1, categoryId: '' }],
  write: [notes, { noteType: 2 }],
  shudan: ['/client/bookList/queryCurrentUserBookList', { listType: 1 }],
  review: ['/client/bookReviews/queryCurrentUserReviews'],
}

export const knowledgeTypes = Object.keys(sources) as KnowledgeType[]

type Sent = (BookNote | BookList | BookReviews) & { imageId?: ImageValue; smallImgId?: string }

const rowOf = (post: Sent, type: KnowledgeType, setIndex: number) =>
  ({
    ...post,
    ...(type === 'review'
      ? { booksImg: imageAddress(post.smallImgId) }
      : { imageId: imageIds(post.imageId) }),
    ...{ type, setIndex, show: false },
  }) as KnowledgeRow

/**
 * Pages through several kinds of posts side by side; each call brings the next page of all that have one. A kind
 * that fails doesn't hold the others back and is asked for the same page again.
 */
export function knowledgePager(
  userId: string,
  types: KnowledgeType[],
  counted: (type: KnowledgeType, total: number) => void,
) {
  const pageSize = types.length > 1 ? 4 : 12
  const pages = new Map(types.map((type) => [type, 1]))

  async function ask([type, pageNum]: [KnowledgeType, number]) {
    const [path, fields] = sources[type]
    const asked = { pageNum, pageSize, queryType: '', ...fields, userId, contentType: 2 }
    const reply = await getData<Rows<Sent>>(path, asked)
    if (!success(reply)) return
    const posts = rowsIn(reply.data)
    counted(type, Number(reply.data?.total) || 0)
    if (posts.length && nextPage(reply.data, posts, pageNum, pageSize)) pages.set(type, pageNum + 1)
    else pages.delete(type)
    return posts.map((post, index) => rowOf(post, type, pageSize * (pageNum - 1) + index))
  }

  return async (): Promise<Reply<Rows<KnowledgeRow>> | undefined> => {
    const answers = await Promise.all([...pages].map(ask))
    const list = answers.flatMap((rows) => rows ?? [])
    if (!list.length && answers.includes(undefined)) return
    return { resultCode: '000000', data: { list, hasNextPage: pages.size > 0 } }
  }
}
