import type { TitleRecording } from '@/bookdetail/useRelated'
import type { BookCategoryRecording as RecordingRow } from '@/discovery/recordings'
import { records } from '../framework/records'
import { get, paged } from '../framework/routes'
import { titleNamed } from '../records/titles'

declare module '../framework/records' {
  interface Db {
    recordings: BookCategoryRecording[]
    listened: Listened[]
  }
}

export interface BookCategoryRecording {
  id: string
  categoryId: string
  categoryName: string
  author: string
  recordImage: string
  smallImgId: string
  audioId: string
  /** Seconds. */
  audioDuration: number
}

export interface Listened {
  userId: string
  /** The recording. */
  id: string
  sessionId: string
  listenSeconds: number
  positionSeconds: number
}

const titles =
  '红楼梦 浮生六记 瓦尔登湖 呼兰河传 小王子 老残游记 人间词话 月亮与六便士 庄子 昆虫记 飞鸟集 茶经'.split(' ')

records('recordings', (db, random) =>
  titles.map((name, index) => {
    const { id: categoryId, categoryName, author, smallImgId } = titleNamed(db, name)
    const audioDuration = random.int(180, 420)
    const audioId = `audio-${index + 1}-${audioDuration}`
    return {
      id: `RC${index + 1}`,
      categoryId,
      categoryName,
      author,
      recordImage: smallImgId,
      smallImgId,
      audioId,
      audioDuration,
    }
  }),
)

records('listened', () => [])

/** `listenSeconds` is a running total of the session, and reports may overtake each other. */
get('/client/bookCategoryRecording/addPlayHistory', ({ db, visitor, fields }) => {
  const { id, sessionId } = fields
  const [listenSeconds, positionSeconds] = [
    Number(fields.listenSeconds) || 0,
    Number(fields.positionSeconds) || 0,
  ]
  const known = db.listened.find((session) => session.sessionId === sessionId)
  if (!known)
    db.listened.push({ userId: visitor?.userId ?? '', id, sessionId, listenSeconds, positionSeconds })
  else if (listenSeconds >= known.listenSeconds) Object.assign(known, { listenSeconds, positionSeconds })
})

/** The recording of a title. */
get('/client/bookCategoryRecording/detail', ({ db, fields: { id } }): TitleRecording | undefined =>
  db.recordings.find((recording) => recording.categoryId === id || recording.id === id),
)

get('/client/bookCategoryRecording/query', ({ db, fields }) => paged<RecordingRow>(db.recordings, fields))
