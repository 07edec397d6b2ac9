import type { ImageValue } from '@/foundation/format/images'
import type { BookNote } from '@/knowledge/shared/bookNote'
import type { ModalOptions } from '@/runtime/overlays'
import type { PageAddress } from '@/runtime/pages'
import type { PosterName } from '../tabs/tabContents'

/** What notes, reviews and booklists have in common on their cards. */
export interface Post {
  id: string
  title?: string | null
  comment?: string | null
  description?: string | null
  imageId?: ImageValue
  userId?: string | null
  userName?: string | null
  userImage?: string | null
  status?: number | string | null
  rejectionReason?: string | null
  browseNum?: number | null
  /** The menu of the row is open. */
  show?: boolean
}

/** A post with sensitive words waits until somebody has reviewed it. */
export const postStatus = { inReview: 1, published: 2, rejected: 3 } as const

export const isRejected = (post?: { status?: number | string | null } | null) =>
  Number(post?.status) === postStatus.rejected

/** Seen by its writer alone, by everybody, or by the pavilion or organisation in `privacyScope`. */
export const privacyStatus = { private: 1, public: 2, circle: 3 } as const

type Seen = { privacyStatus?: number | string | null } | null

export const isPrivate = (post?: Seen) => Number(post?.privacyStatus) === privacyStatus.private
export const isPublic = (post?: Seen) => Number(post?.privacyStatus) === privacyStatus.public
export const isForCircle = (post?: Seen) => Number(post?.privacyStatus) === privacyStatus.circle

/** A booklist recommends books to others, or holds what its owner wants to read. */
export const listTypes = { recommending: '1', reading: '2' } as const

export const isReadingList = (list?: { listType?: unknown } | null) =>
  String(list?.listType) === listTypes.reading

/** Whether the file that comes with a note is given away or sold. */
export const fileTypes = { free: 1, sold: 2 } as const

type Paid = { paymentType?: number | string | null } | null

export const isFileFree = (note?: Paid) => Number(note?.paymentType) === fileTypes.free
export const isFileSold = (note?: Paid) => Number(note?.paymentType) === fileTypes.sold

/** The rows as they come from the server; [1] stands for a list that is still loading. */
export type Rows<Row> = readonly Row[] | readonly [1] | null

/** Where a list stands, and whether its page keeps the rows itself. */
export interface ListPlace {
  from?: string
  isKnow?: boolean | 'true'
  /** The row's index in the page's own list; -1 for the position in this one. */
  knowIndex?: number | string
}

/** Props shared by the note, creation, picture and excerpt lists; only the note list reads the last six. */
export interface NoteListProps extends ListPlace {
  bookpinList?: Rows<BookNote & { show?: boolean; setIndex?: number }>
  currentTab?: string
  /** -1: the page has no filter by book. */
  current2Tab?: number
  searchTitle?: string
  fromUserId?: string
  contentType?: string
  navsindex?: number
}

export interface MenuReport {
  name: 'show'
  knowIndex: number
}

interface Owner {
  /** The lists on which authors find their own posts. */
  from: string
  writer: PageAddress
  delete: string
  question: ModalOptions
  /** Leave toggling the menu to the page only if it passed the row's index. */
  byIndex?: true
}

export interface CardKind {
  /** Route of the detail page and the name of its id parameter. */
  page: [route: PageAddress, name: string]
  /** Up to three pictures of this height in rpx; `counted`: the last one tells how many more there are. */
  pictures?: { height: number; counted?: true; whole?: true }
  nameLength: number
  author: (from: string) => boolean
  poster?: PosterName
  owner?: Owner
  /** Hides the rejection reason. */
  quiet?: true
}

const byOthers = (from: string) => from !== 'notereadlist'
const deleteNote = '/client/bookNote/delete?ids='

export const cardKinds = {
  note: {
    page: ['/pageshome/pages/noteDetail', 'chuanid'],
    pictures: { height: 196, counted: true },
    nameLength: 4,
    author: byOthers,
    poster: 'drawNote',
    owner: {
      from: 'notereadlist',
      writer: '/pagesmy/pages/other/noteReadWrite',
      delete: deleteNote,
      question: { title: '提示', content: '确认删除该笔记?' },
      byIndex: true,
    },
  },
  excerpt: {
    page: ['/pagesknowledge/pages/other/shuzhaiDetail', 'chuanid'],
    pictures: { height: 335, whole: true },
    nameLength: 10,
    author: byOthers,
    poster: 'shuzhaiShare',
  },
  creation: {
    page: ['/pagesknowledge/pages/other/knowledgeDetail', 'chuanid'],
    pictures: { height: 196, counted: true },
    nameLength: 10,
    author: byOthers,
    poster: 'noteReadShare',
    owner: {
      from: 'notereadlist',
      writer: '/pagesknowledge/pages/other/knowledgeWrite',
      delete: deleteNote,
      question: { title: '提示', content: '确认删除该创作?' },
    },
  },
  picture: {
    page: ['/pagesknowledge/pages/other/pictureDetail', 'chuanid'],
    pictures: { height: 196, counted: true },
    nameLength: 10,
    author: byOthers,
  },
  review: {
    page: ['/pageshome/pages/bookReviewDetail', 'chuanbenid'],
    nameLength: 4,
    author: (from) => from === 'knowledge',
    poster: 'drawGoodbook',
    quiet: true,
  },
  booklist: {
    page: ['/pagesmy/pages/other/shuDanDetail', 'id'],
    nameLength: 8,
    author: (from) => from === 'shuDanList',
    poster: 'shuDanShare',
    owner: {
      from: 'myshuDanList',
      writer: '/pagesmy/pages/other/shuDanWrite',
      delete: '/client/bookList/delete?ids=',
      question: { title: '确定要删除吗', content: '这个书单将被永久删除无法找回', confirmText: '删除' },
    },
  },
} satisfies Record<string, CardKind>

export type CardKindName = keyof typeof cardKinds

interface NoteLayout {
  /** How much of the book's name is shown. */
  book?: number
  /** The book has a line of its own. */
  line?: true
  attachment?: true
}

const noteLayouts: Record<string, NoteLayout> = {
  notereadlist: { book: 5, attachment: true },
  bookdetails: { attachment: true },
  persionCenter: { book: 6, line: true },
  home: { book: 6, line: true },
}

/** What a note's card says of book and attachment, by the place of its list. */
export const noteLayout = (from = ''): NoteLayout => noteLayouts[from] ?? { book: 6, attachment: true }

/** A book without a cover stands in a booklist as "@@@@" and its typed title. */
export const typedTitle = (cover: string) => (cover.includes('@@@@') ? [...cover].slice(4, 10).join('') : '')
