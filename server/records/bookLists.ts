import { readStatus } from '@/knowledge/shared/readStatus'
import { listTypes, postStatus, privacyStatus } from '@/shell/cards/knowledgeCards'
import { newId } from '../framework/ids'
import { records } from '../framework/records'
import { daysFromNow } from '../framework/time'

declare module '../framework/records' {
  interface Db {
    bookLists: BookList[]
    bookListItems: BookListItem[]
  }
}

interface BookList {
  id: string
  userId: string
  /** See `listTypes`. */
  listType: '1' | '2'
  title: string
  description: string
  /** Names joined by commas. */
  tags: string
  /** See `privacyStatus`. */
  privacyStatus: 1 | 2
  /** See `postStatus`. */
  status: 1 | 2 | 3
  rejectionReason: string
  likesNum: number
  browseNum: number
  createTime: string
}

interface BookListItem {
  /** The entry's id. */
  bookSecondItemId: string
  bookListId: string
  /** Empty for a title that the owner has only typed. */
  categoryId: string
  userPutCategoryName?: string
  /** See `readStatus`. */
  readStatus: 1 | 2
  readFinishTime: string
}

/** Reader | one of `listTypes` | heading | words about it | titles | tags */
const lists = `
林间|recommending|一个人的周末，慢慢读|不赶进度，也不划重点。泡一杯茶，翻到哪里都可以停下来。|瓦尔登湖 浮生六记 人间词话 飞鸟集 缘缘堂随笔|治愈,文学
小满妈妈|recommending|睡前十分钟的故事|亲测好读，一章一晚，孩子会追着问后来呢。|小王子 柳林风声 安徒生童话 木偶奇遇记 绿山墙的安妮|亲子
江上|recommending|从契诃夫到陀思妥耶夫斯基|先从短的开始，等雪下大了再读长的。|契诃夫短篇小说选 安娜·卡列尼娜 罪与罚 卡拉马佐夫兄弟 战争与和平|小说,经典
苏苏|recommending|把济南读一遍|在泉水边长大的词人，和路过这里就忘不掉的作家。|老残游记 漱玉词 稼轩长短句 骆驼祥子|文学,旅行
老周|recommending|给高中生的古文书架|不必全读，先读进去一本就好。|古文观止 史记 世说新语 论语 孟子|历史,经典,成长
阿木|recommending|小书房镇店之宝|来坐坐的时候可以翻，也可以带走。|傲慢与偏见 月亮与六便士 了不起的盖茨比 白鲸|小说,经典
林间|reading|今年想读完的书|一年九本，不多不少。|史记 卡拉马佐夫兄弟 呼啸山庄 徐霞客游记 昆虫记 外婆的菜谱
南风|reading|通勤书单|四十分钟一段。|基督山伯爵 双城记 海底两万里
`

records('bookListItems', () => [])

records('bookLists', (db, random) =>
  lists
    .trim()
    .split('\n')
    .map((line): BookList => {
      const [reader, kind, title = '', description = '', names = '', tags = ''] = line.split('|')
      const own = kind === 'reading'
      const id = newId('BL', random)
      names.split(' ').forEach((name, place) => {
        const read = own && !place
        const categoryId = db.titles.find(({ categoryName }) => categoryName === name)?.id ?? ''
        db.bookListItems.push({
          bookSecondItemId: newId('LI', random),
          bookListId: id,
          categoryId,
          userPutCategoryName: categoryId ? '' : name,
          readStatus: read ? readStatus.read : readStatus.unread,
          readFinishTime: read ? `${daysFromNow(-12).slice(0, 10)} 00:00:00` : '',
        })
      })
      return {
        id,
        userId: db.users.find(({ userName }) => userName === reader)!.userId,
        listType: own ? listTypes.reading : listTypes.recommending,
        title,
        description,
        tags,
        privacyStatus: own ? privacyStatus.private : privacyStatus.public,
        status: postStatus.published,
        rejectionReason: '',
        likesNum: own ? 0 : names.length * 4,
        browseNum: own ? 0 : names.length * 31,
        createTime: daysFromNow(-random.int(1, 60) - random()),
      }
    }),
)
