import type { BookCategoryRecording } from '@/foundation/audio/recording'
import { records } from '../framework/records'
import { get, paged } from '../framework/routes'
import { timeText } from '../framework/time'
import { titleNamed } from '../records/titles'

declare module '../framework/records' {
  interface Db {
    recordings: Recording[]
    /** Sessions, the newest last. */
    listened: Listened[]
  }
}

type Recording = Required<Omit<BookCategoryRecording, 'extendFields' | 'updateTime'>>

interface Listened {
  userId: string
  /** The recording. */
  id: string
  sessionId: string
  listenSeconds: number
  positionSeconds: number
  updateTime: string
}

const titles =
  '红楼梦 浮生六记 瓦尔登湖 呼兰河传 小王子 老残游记 人间词话 月亮与六便士 庄子 昆虫记 飞鸟集 茶经'.split(' ')

records('recordings', (db, random) =>
  titles.map((name, index) => {
    const { id, categoryName, author, smallImgId, frontImgId, ...title } = titleNamed(db, name)
    const audioDuration = random.int(180, 420)
    const greeting = `欢迎来到5分钟听书，今天为你讲的是${author}的《${categoryName}》。`
    return {
      id,
      categoryName,
      author,
      recordImage: smallImgId,
      smallImgId,
      frontImgId,
      audioId: `audio-${index + 1}-${audioDuration}`,
      audioDuration,
      audioContent: [greeting, title.contentIntroduction, title.authorIntroduction]
        .filter(Boolean)
        .join('\n'),
      recommendSortTime: timeText(db.madeAt - (index + 1) * 24 * 60 * 60 * 1000),
      activeSortUid: String(1000 + ((index * 5 + 2) % titles.length)),
    }
  }),
)

records('listened', () => [])

/** `listenSeconds` is a running total of the session, and reports may overtake each other. */
get('/client/bookCategoryRecording/addPlayHistory', ({ db, visitor, fields }) => {
  const { id, sessionId } = fields
  const progress = {
    listenSeconds: Number(fields.listenSeconds) || 0,
    positionSeconds: Number(fields.positionSeconds) || 0,
    updateTime: timeText(),
  }
  const known = db.listened.find((session) => session.sessionId === sessionId)
  if (!known) db.listened.push({ userId: visitor?.userId ?? '', id, sessionId, ...progress })
  else if (progress.listenSeconds >= known.listenSeconds) Object.assign(known, progress)
})

get('/client/bookCategoryRecording/queryPlayHistory', ({ db, user, fields }) => {
  const sessions = db.listened.filter(({ userId }) => userId === user.userId).reverse()
  const rows = sessions
    .filter((session) => session === sessions.find(({ id }) => id === session.id))
    .flatMap(({ id, updateTime }) =>
      db.recordings.filter((one) => one.id === id).map((one) => ({ ...one, updateTime })),
    )
  return paged(rows, fields)
})

get('/client/bookCategoryRecording/detail', ({ db, fields }) =>
  db.recordings.find(({ id }) => id === fields.id),
)

/** By page, or from an order key: at or below it (`…Le`) or above it (`…Gt`). */
get('/client/bookCategoryRecording/query', ({ db, fields }) => {
  const keyName = fields.sortType === '3' ? 'recommendSortTime' : 'activeSortUid'
  const keyOf = (recording: Recording) => String(recording[keyName])
  const [atMost, above] = [fields[`${keyName}Le`], fields[`${keyName}Gt`]]
  const rows = db.recordings
    .filter(({ id }) => id !== fields.excludeRecordingId)
    .filter(({ categoryName, author }) => `${categoryName} ${author}`.includes(fields.keyword))
    .filter((row) => (!atMost || keyOf(row) <= atMost) && (!above || keyOf(row) > above))
    .sort((one, other) => keyOf(one).localeCompare(keyOf(other)))
  const isAscending = fields.sortOrder === '1'
  return paged(isAscending ? rows : rows.reverse(), fields)
})

get('/client/bookList/queryCurrentUserBookRecordingList', ({ db, user, fields }) => {
  const recorded = db.bookListItems.filter(({ categoryId }) =>
    db.recordings.some(({ id }) => id === categoryId),
  )
  const lists = db.bookLists
    .filter(({ userId, listType }) => userId === user.userId && listType === fields.listType)
    .filter(({ id }) => recorded.some(({ bookListId }) => bookListId === id))
  return paged(
    lists.map(({ id, title }) => ({ id, title })),
    fields,
  )
})
