import { jiequName } from '@/foundation/format/text'
import { fixed, onefixed } from '@/foundation/money'
import { rowsIn } from '@/foundation/request/rowsOf'
import { clothOf } from '@/shell/components/coverColors'
import { drawPosterFooter } from '../kit/footers'
import { drawOpenBook, drawPlainCover } from '../kit/ornaments'
import { drawCard, measure, type Pen, type TextStyle } from '../kit/pen'
import { avatarOf, getNetworkImage, namedPicture, needPicture, type Picture } from '../kit/pictures'
import { fillLines } from '../kit/wrapping'
import {
  isShown,
  type PersonalPage,
  type PersonalStudy,
  type ReaderCounter,
  type SharedBook,
  type SharedReader,
  type StudyGoods,
} from '../records'

const width = 288
const blue = '#1265eb'

/** A shelf of books for a study that has no picture of its own. */
function drawPlainHero(pen: Pen) {
  pen.box(0, 0, width, 122, '#18324a')
  for (let book = 0, x = 112; x < 270; book++) {
    const [wide, high] = [10 + ((book * 7) % 6), 42 + ((book * 11) % 20)]
    pen.box(x, 88 - high, wide, high, clothOf(`${book}书`), { radius: 1.5 })
    pen.box(x + 2, 96 - high, wide - 4, 2, 'rgba(253, 243, 223, 0.6)')
    x += wide + 1.5
  }
  pen.box(100, 88, 188, 3, '#B98658')
}

function drawStudyHead(pen: Pen, study: PersonalStudy, avatar?: Picture) {
  const { userName, follow, fans } = study.shizhedata ?? {}
  pen.drawCircleImage(avatar, 15, 95, 27, ['#fff', 3])
  const name = jiequName(userName || study.roomName || '个人书房', 12)
  pen.text(name, 80, 126, { size: 16, weight: 700, color: '#171d25', maxWidth: 185 })
  const rating = Number(study.ratingScore) > 0 ? `★ ${onefixed(study.ratingScore)}` : '暂无评分'
  pen.text(rating, 80, 146, { size: 11, weight: 500, color: blue, maxWidth: 42 })
  pen.text(`已完成${study.completedOrderCount || 0}单`, 126, 146, { size: 11, weight: 500, color: '#737c88' })
  pen.text(`${follow || 0} 关注`, 80, 164, { size: 10, color: '#333a44', maxWidth: 52 })
  pen.text(`${fans || 0} 粉丝`, 135, 164, { size: 10, color: '#333a44' })
}

function drawStudyCounts(pen: Pen, { saleCount, sharedCount, noteCount }: PersonalStudy, top: number) {
  pen.box(0, top, width, 55, '#fff')
  const counts = { 在售商品: saleCount, 共享图书: sharedCount, 笔记资料: noteCount }
  Object.entries(counts).forEach(([label, count], index) => {
    const x = 48 + 96 * index
    pen.text(count || 0, x, top + 23, {
      size: 14,
      weight: 700,
      color: index ? '#1f252d' : blue,
      align: 'center',
    })
    pen.text(label, x, top + 42, { size: 10, color: index ? '#707985' : blue, align: 'center' })
  })
  pen.box(37, top + 52, 22, 2, blue)
}

const photoOf = (goods: StudyGoods) =>
  goods.cover || goods.goodsImg || goods.productImg || goods.goodsCover || goods.imageUrl || goods.images

function drawGoods(pen: Pen, goods: StudyGoods, photo: Picture | undefined, x: number, y: number) {
  const faint = { size: 8, color: '#687180', maxWidth: 78 }
  pen.box(x, y, 78, 88, '#eef1f5', { radius: 4 })
  pen.drawCenterCrop(photo, x, y, 78, 88, 4)
  const name = jiequName(goods.name || '闲置商品', 7)
  pen.text(name, x, y + 103, { size: 10, weight: 500, color: '#242b34', maxWidth: 78 })
  pen.text(jiequName(goods.condition, 8), x, y + 117, faint)
  pen.text(`¥${fixed(Number(goods.price) || 0)}`, x, y + 133, { size: 11, weight: 700, color: '#ed252b' })
  pen.text(jiequName(goods.delivery || goods.deliveryText, 8), x, y + 147, faint)
}

/** A picture that can't be had never stops this one. With a code it is the picture for the album. */
export async function studyPoster(study: PersonalStudy, codePath?: string) {
  const goods = rowsIn([...(study.saleProducts ?? [])]).slice(0, 6)
  const images = [
    study.roomBackground,
    avatarOf(study.shizhedata?.userImage),
    codePath,
    ...goods.map(photoOf),
  ]
  const [hero, avatar, code, ...photos] = await Promise.all(images.map((image) => getNetworkImage(image)))
  const introduction = study.roomIntroduction?.trim()
  const restricted = study.roomStatus === 'restricted'
  const headEnd = introduction ? 206 : 174
  const countsTop = headEnd + (restricted ? 48 : 0)
  const gridTop = countsTop + 55
  const end = goods.length ? gridTop + 157 * Math.ceil(goods.length / 3) + 8 : gridTop

  return drawCard({ width, height: end + (codePath ? 88 : 0) }, (pen) => {
    pen.ground('#f5f7fb')
    if (hero) pen.drawCenterCrop(hero, 0, 0, width, 122)
    else drawPlainHero(pen)
    pen.box(0, 108, width, headEnd - 108, '#fff')
    drawStudyHead(pen, study, avatar)
    pen.text(jiequName(introduction, 24), 16, 188, { size: 10, color: '#717b88', maxWidth: 256 })
    if (restricted) {
      pen.box(10, headEnd + 6, 268, 36, '#fff5ee', { radius: 6 })
      pen.text('该书房暂时无法交易', 22, headEnd + 28, { size: 11, weight: 700, color: '#ff5b18' })
    }
    drawStudyCounts(pen, study, countsTop)
    goods.forEach((one, index) =>
      drawGoods(pen, one, photos[index], 14 + 91 * (index % 3), gridTop + 8 + 157 * Math.floor(index / 3)),
    )
    if (!codePath) return
    pen.box(0, end, width, 88, '#fff')
    pen.picture(code, 18, end + 10, 66, 66)
    pen.text('扫码进入个人书房', 186, end + 45, { size: 14, weight: 700, color: '#20242a', align: 'center' })
  })
}

function drawReader(pen: Pen, reader: SharedReader, avatar: Picture) {
  pen.text(jiequName(reader.userName, 10), 92, 35, { size: 17, weight: 600, maxWidth: 186 })
  let x = 92
  for (const [label, count] of Object.entries({ 粉丝: reader.fans, 关注: reader.follow })) {
    x += pen.text(count || 0, x, 55, { size: 13, weight: 600 }) + 4
    x += pen.text(label, x, 55, { size: 11, weight: 600, color: '#838383' }) + 12
  }
  const introduction = (reader.introduction || '用一句话介绍自己吧～').replace(/[\r\n]/g, '')
  const [line] = fillLines(introduction, 180, measure({ size: 12 }), 1)
  pen.text(line, 92, 77, { size: 12, color: '#828182', maxWidth: 180 })
  pen.drawCircleImage(avatar, 17, 15, 31, ['#E8EFFF', 1])
}

function drawCounters(pen: Pen, counters: ReaderCounter[]) {
  const cell = counters.length === 1 ? 63 : 252 / counters.length
  counters.forEach(({ name, value }, index) => {
    const middle = cell * (index + 0.5)
    const count = Number(value) || 0
    const shift = count < 10 ? 11 : count < 100 ? 5 : count < 1000 ? 0 : -5
    pen.text(count, middle + shift, 113, { size: 15, weight: 500, color: '#262626' })
    pen.text(name, middle + 3, 136, { size: 12, color: '#949494' })
    if (index < counters.length - 1) pen.box(15 + cell * (index + 1), 111, 1, 17, '#DDDEE3')
  })
  pen.box(10, 148, 269, 1, '#EAEAEA')
}

const coverOf = (book: SharedBook) => book.smallImgId || book.frontImgId || book.qualifiedImg

function drawSharedBook(pen: Pen, book: SharedBook, cover: Picture | undefined, index: number, top: number) {
  const [x, y] = [31 + 78 * (index % 3), top + 130 * Math.floor(index / 3)]
  if (coverOf(book)) pen.drawCenterCrop(cover, x, y, 65, 88, 2)
  else drawPlainCover(pen, [x, y, 65, 88], book.categoryName, book.author)
  const style: TextStyle = { size: 10, color: index < 3 ? '#000' : '#636363', align: 'center' }
  pen.paragraph(book.categoryName, x + 32.5, y + 100, style, { width: 55, most: 2, step: 12 })
}

function drawNoBooks(pen: Pen) {
  pen.disc(144, 275, 72, '#F5F8FC')
  drawOpenBook(pen, 102, 233, 84, '#CFE0FF')
  pen.text('暂时还未共享图书', 144, 382, { size: 9, color: '#646464', align: 'center' })
}

/** With a code it is the picture that leaves the app. */
export async function personalPoster(page: PersonalPage, codePath?: string) {
  const reader = page.shizhedata ?? {}
  const counters = rowsIn([...(page.optionsList ?? [])]).filter(isShown)
  const sharedCounter = counters.find(({ name }) => name === '共享')
  const shared = sharedCounter ? rowsIn([...(page.sharelist ?? [])]) : []
  const books = shared.slice(0, 9)
  const [avatar, code, covers] = await Promise.all([
    needPicture(avatarOf(reader.userImage)),
    namedPicture(codePath),
    Promise.all(books.map((book) => getNetworkImage(coverOf(book)))),
  ])
  const rows = Math.ceil(books.length / 3)
  const hasCounters = Number(page.optionsLength) > 0
  const top = hasCounters ? 161 : 93
  const height = (code ? [500, 400, 530, 650] : [482, 300, 430, 550])[rows]!

  return drawCard({ width, height }, (pen) => {
    pen.ground('#fff')
    drawReader(pen, reader, avatar)
    if (hasCounters) drawCounters(pen, counters)
    books.forEach((book, index) => drawSharedBook(pen, book, covers[index], index, top))
    if (!rows) drawNoBooks(pen)
    if (shared.length > 9) {
      const more = Math.max(Number(sharedCounter?.value) || 0, shared.length) - 9
      pen.box(187, top + 260, 65, 88, 'rgba(0, 0, 0, 0.5)', { radius: 2 })
      pen.text(`+${more}`, 215 - 5 * String(more).length, top + 305, { size: 15, weight: 500, color: '#fff' })
    }
    if (code) drawPosterFooter(pen, code, (rows ? top + 130 * rows - 18 : 382) + 30)
  })
}
