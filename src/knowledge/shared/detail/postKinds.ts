import type { ModalOptions } from '@/runtime/overlays'
import type { RoutePath } from '@/runtime/pages'
import type { Query } from '@/runtime/routeTable'
import type { PosterName } from '@/shell/tabs/tabContents'
import type { PostType } from '../postRows'

/** What sets the detail page of one kind of post apart. Paths that end in "=" are followed by the post's id. */
interface PostKind {
  title: string
  route: RoutePath
  /** The query names of the id; shared links use the first. */
  idNames: [string, ...string[]]
  /** A mini-program code carries the id without this. */
  prefix: 'BN' | 'BR' | 'BL' | ''
  detail: string
  delete: string
  question: ModalOptions
  deletedText?: string
  /** Milliseconds from a deletion to the way back. */
  leaveAfter?: number
  /** Without one, the page shares the post by itself. */
  poster?: PosterName
  rejectionLabel?: string
  /** For posts with likes and comments. They can also be limited to an organisation and come in the home feed. */
  discussion?: { targetType: 1 | 2 | 3 | 4; like: string; unlike: string }
}

const note = {
  prefix: 'BN',
  detail: '/client/bookNote/detail',
  delete: '/client/bookNote/delete?ids=',
} as const

const noteLikes = {
  like: '/client/bookNoteLike/likeThisNote?noteId=',
  unlike: '/client/bookNoteLike/unlikeThisNote?noteId=',
}

export type DetailType = PostType | 'clock'

export const postKinds: Record<DetailType, PostKind> = {
  clock: {
    title: '打卡详情',
    route: 'pagesclock/pages/readClockDetails',
    idNames: ['chuanid'],
    prefix: '',
    detail: '/client/userPunchClock/detail',
    delete: '/client/userPunchClock/delete?ids=',
    question: { title: '提示', content: '确认删除该打卡记录？' },
    discussion: {
      targetType: 1,
      like: '/client/userPunchClockLike/likeThisClock?id=',
      unlike: '/client/userPunchClockLike/unlikeThisClock?id=',
    },
  },
  notes: {
    ...note,
    title: '笔记详情',
    route: 'pageshome/pages/noteDetail',
    idNames: ['chuanid'],
    question: { title: '提示', content: '确认删除该笔记?' },
    poster: 'drawNote',
    discussion: { targetType: 2, ...noteLikes },
  },
  write: {
    ...note,
    title: '创作详情',
    route: 'pagesknowledge/pages/other/knowledgeDetail',
    idNames: ['chuanid'],
    question: { title: '提示', content: '确认删除该创作？' },
    poster: 'noteReadShare',
  },
  picture: {
    ...note,
    title: '随拍详情',
    route: 'pagesknowledge/pages/other/pictureDetail',
    idNames: ['chuanid', 'id'],
    question: { title: '提示', content: '确认删除该随拍？' },
    poster: 'noteReadShare',
  },
  shuzhai: {
    ...note,
    title: '书摘详情',
    route: 'pagesknowledge/pages/other/shuzhaiDetail',
    idNames: ['chuanid', 'id'],
    question: { title: '提示', content: '确认删除该书摘？' },
    deletedText: '删除成功',
    poster: 'shuzhaiShare',
    discussion: { targetType: 4, ...noteLikes },
  },
  review: {
    title: '书评详情',
    route: 'pageshome/pages/bookReviewDetail',
    idNames: ['chuanbenid'],
    prefix: 'BR',
    detail: '/client/bookReviews/detail',
    delete: '/client/bookReviews/delete',
    question: { title: '提示', content: '确认删除该书评？' },
    poster: 'drawGoodbook',
    rejectionLabel: '审核不通过原因：',
    discussion: {
      targetType: 3,
      like: '/client/bookReviewsLike/likeThisReviews?reviewsId=',
      unlike: '/client/bookReviewsLike/unlikeThisReviews?reviewsId=',
    },
  },
  shudan: {
    title: '书单详情',
    route: 'pagesmy/pages/other/shuDanDetail',
    idNames: ['id'],
    prefix: 'BL',
    detail: '/client/bookList/detail',
    delete: '/client/bookList/delete?ids=',
    question: { title: '确定要删除吗', content: '这个书单将被永久删除无法找回', confirmText: '删除' },
    leaveAfter: 500,
    poster: 'shuDanShare',
    rejectionLabel: '审核不通过原因：',
  },
}

/** The post that a query names; `scene` is 1 when it came from a code or a shared link. */
export function readEntry({ prefix, idNames }: PostKind, query: Query) {
  const id = query.scene ? prefix + query.scene : (idNames.map((name) => query[name]).find(Boolean) ?? '')
  return { id, scene: query.scene || query.from === 'share' ? 1 : 0 }
}

export const pathWith = (path: string, id: string) =>
  path.endsWith('=') ? path + encodeURIComponent(id) : path
