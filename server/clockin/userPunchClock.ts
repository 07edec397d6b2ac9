import { clockInTypes, hidesReading } from '@/knowledge/shared/clockInTypes'
import type { UserPunchClock } from '@/knowledge/shared/userPunchClock'
import { postStatus, privacyStatus } from '@/shell/cards/knowledgeCards'
import { fits } from '../framework/filters'
import { newId } from '../framework/ids'
import type { Db } from '../framework/records'
import { get, paged, post, refuse, type Call } from '../framework/routes'
import { timeText } from '../framework/time'
import { answerDelete, answerDetail } from '../knowledge/posts'
import { moderate, rejectionOf } from '../knowledge/screening'
import { finishTask } from '../points/userTaskProgress'
import { faceOf } from '../records/users'

type ClockIn = Db['clockIns'][number]

/** The caller's clock-ins, the newest first. */
const ownClockIns = ({ db, user }: Call) =>
  db.clockIns
    .filter(({ userId }) => userId === user.userId)
    .sort((one, other) => other.createTime.localeCompare(one.createTime))

/** The days on which the caller has clocked in, as "2024-03-05". */
export const clockDays = (call: Call) => [
  ...new Set(ownClockIns(call).map(({ createTime }) => createTime.slice(0, 10))),
]

get('/client/userPunchClock/query', (call) => {
  const { punchClockType, createTimeGreaterThan } = call.fields
  const rows = ownClockIns(call)
    .filter((row) => fits(punchClockType, row.punchClockType) && row.createTime >= createTimeGreaterThan)
    .map((row): UserPunchClock => ({ ...row, ...faceOf(call.db, row.userId) }))
  return paged(rows, call.fields)
})

get('/client/userPunchClock/queryPunchClockCountByUser', (call) => {
  const { startTime, endTime } = call.fields
  return clockDays(call).filter((day) => day >= startTime.slice(0, 10) && day <= endTime.slice(0, 10))
})

answerDetail('/client/userPunchClock/detail', 'clockIns')
answerDelete('/client/userPunchClock/delete', 'clockIns')

function write(call: Call, stored?: ClockIn) {
  const { db, user, fields } = call
  const { bookName, comment, readTime, imageId, privacyScope } = fields
  const showsReading = !hidesReading(fields)
  const seenBy =
    Object.values(privacyStatus).find((code) => String(code) === fields.privacyStatus) ?? privacyStatus.public
  if (!imageId) refuse('请上传打卡图片')
  if (showsReading && !(bookName && Number(readTime) >= 1)) refuse('阅读信息不完整')
  if (seenBy === privacyStatus.circle && !privacyScope) refuse('请选择可见的书阁')
  const rejection = rejectionOf(bookName, comment)
  if (rejection) return rejection

  const saved: ClockIn = {
    id: newId('DK'),
    userId: user.userId,
    createTime: timeText(),
    likesNum: 0,
    browseNum: 0,
    status: postStatus.published,
    rejectionReason: '',
    ...stored,
    bookName,
    comment,
    readTime,
    imageId,
    privacyScope,
    privacyStatus: seenBy,
    punchClockType: showsReading ? clockInTypes.withReading : clockInTypes.withoutReading,
  }
  db.clockIns = stored ? db.clockIns.map((row) => (row === stored ? saved : row)) : [saved, ...db.clockIns]
  if (!stored) for (const task of ['clockIn', 'publish'] as const) finishTask(db, user, task)
  moderate(call, saved, comment)
  return saved
}

post('/client/userPunchClock/add', (call) => write(call))

post('/client/userPunchClock/update', (call) =>
  write(call, ownClockIns(call).find(({ id }) => id === call.fields.id) ?? refuse('内容不存在或已删除')),
)
