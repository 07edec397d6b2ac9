import { newId } from '../framework/ids'
import type { Random } from '../framework/random'
import { records, type Db } from '../framework/records'
import { daysFromNow } from '../framework/time'
import { excerptList, listList, noteList, pictureList, reviewList, writingList } from './postList'
import { titleNamed, titleOf } from './titles'
import { faceOf } from './users'

declare module '../framework/records' {
  interface Db {
    bookNotes: BookNote[]
    bookReviews: BookReview[]
    bookLists: BookList[]
    bookListItems: BookListItem[]
  }
}

interface Post {
  id: string
  userId: string
  createTime: string
  updateTime: string
  /** 1 only the author, 2 everybody */
  privacyStatus: 1 | 2
  /** 3 rejected */
  status: 1 | 2 | 3
  rejectionReason: string
  browseNum: number
  /** The readers who like it. */
  likes: string[]
}

export interface BookNote extends Post {
  /** 1 reading note, 2 writing of one's own, 3 pictures, 4 excerpt */
  noteType: 1 | 2 | 3 | 4
  title: string
  comment: string
  imageId: string
  /** Empty for a post about no book. */
  categoryId: string
  fileId: string
  fileName: string
  /** 1 free, 2 paid */
  paymentType: 1 | 2
  downloadAmount: number
}

export interface BookReview extends Post {
  categoryId: string
  /** 2, 4, 6, 8 or 10 */
  rating: number
  comment: string
}

export interface BookList extends Post {
  /** 1 for everybody to read, 2 a list of what its owner wants to read */
  listType: '1' | '2'
  title: string
  description: string
}

export interface BookListItem {
  /** The entry's id. */
  bookSecondItemId: string
  bookListId: string
  categoryId: string
  /** 2 read */
  readStatus: 1 | 2
  readFinishTime: string
}

const rows = (text: string) =>
  text
    .trim()
    .split('\n')
    .map((line) => line.split('|'))

function post(db: Db, random: Random, author: string, prefix: string): Post {
  const { userId } = db.users.find(({ userName }) => userName === author)!
  const time = daysFromNow(-random.int(0, 40) - random())
  const others = db.users.map((user) => user.userId).filter((id) => id !== userId)
  const likes = random.some(others, random.int(0, 9))
  return {
    id: newId(prefix, random),
    userId,
    createTime: time,
    updateTime: time,
    privacyStatus: 2,
    status: 2,
    rejectionReason: '',
    browseNum: random.int(likes.length, 400),
    likes,
  }
}

const pictures = (numbers: string) =>
  numbers
    .split(',')
    .map((number) => `scene-${number}`)
    .join(',')

const noFile = { fileId: '', fileName: '', paymentType: 1, downloadAmount: 0 } as const

records('bookNotes', (db, random) => {
  const note = (noteType: BookNote['noteType'], [author = '', name = '', title = '', comment = '', numbers = '']: string[]) => ({
    ...post(db, random, author, 'BN'),
    ...noFile,
    noteType,
    title,
    comment,
    imageId: numbers && pictures(numbers),
    categoryId: name && titleNamed(db, name).id,
  })
  return [
    ...rows(noteList).map((row) => note(1, row)),
    ...rows(writingList).map((row) => note(2, row)),
    ...rows(pictureList).map(([author = '', comment = '', numbers = '']) => note(3, [author, '', '', comment, numbers])),
    ...rows(excerptList).map(([author = '', name = '', comment = '']) => note(4, [author, name, '', comment])),
  ]
})

records('bookReviews', (db, random) =>
  rows(reviewList).map(([author = '', name = '', rating, comment = '']) => ({
    ...post(db, random, author, 'BR'),
    categoryId: titleNamed(db, name).id,
    rating: Number(rating),
    comment,
  })),
)

records('bookListItems', () => [])

records('bookLists', (db, random) =>
  rows(listList).map(([author = '', listType, title = '', description = '', names = '']) => {
    const list: BookList = { ...post(db, random, author, 'BL'), listType: listType as '1' | '2', title, description }
    if (listType === '2') list.privacyStatus = 1
    names.split(' ').forEach((name, place) =>
      db.bookListItems.push({
        bookSecondItemId: newId('LI', random),
        bookListId: list.id,
        categoryId: titleNamed(db, name).id,
        readStatus: listType === '2' && !place ? 2 : 1,
        readFinishTime: listType === '2' && !place ? daysFromNow(-12) : '',
      }),
    )
    return list
  }),
)

/** A note or review as the cards show it: with its author, its book and the viewer's like. */
export function postRow<Row extends BookNote | BookReview>(db: Db, row: Row, viewer = '') {
  const { likes, ...rest } = row
  const { categoryName = '', author = '', smallImgId = '', frontImgId = '' } = titleOf(db, row.categoryId) ?? {}
  const book = { categoryName, author, smallImgId, frontImgId }
  return { ...rest, ...faceOf(db, row.userId), ...book, like: likes.includes(viewer), likesNum: likes.length }
}
