import type { ManagerCommunity } from '@/sharecards/widgets/managerCommunity'
import { records } from '../framework/records'
import { get, paged } from '../framework/routes'
import { qrCode } from '../pictures/qrCode'

declare module '../framework/records' {
  interface Db {
    chatGroups: (ManagerCommunity & { groupName: string })[]
  }
}

const names = [
  '泉城读书会',
  '亲子共读群',
  '每日打卡互助群',
  '古典文学慢读小组',
  '科幻与推理',
  '历史爱好者',
  '周末诗歌会',
  '大明湖社区书友群（周六上午线下共读，欢迎带孩子参加）',
  '绘本妈妈',
  '哲学入门',
  '旧书交换',
  '外国文学夜读',
  '新书友筹备群',
]

records('chatGroups', (db) =>
  names.map((groupName, index) => {
    const id = `group-${index + 1}`
    // The newest group has no code yet.
    if (index === names.length - 1) return { id, groupName, qrCodeImage: '' }
    db.uploads.set(id, {
      type: 'image/png',
      get bytes() {
        return qrCode(groupName, 20)
      },
    })
    return { id, groupName, qrCodeImage: id }
  }),
)

get('/client/ManagerCommunity/query', ({ db, fields }) =>
  paged(
    db.chatGroups.filter(({ groupName }) => groupName.includes(fields.groupName)),
    fields,
  ),
)
