import { _statusBookReview } from '@/foundation/status/statusNames'
import { grounds, type Ground } from '../grounds'
import { drawBrandFooter } from '../kit/footers'
import { drawOpenBook, drawPlainCover, drawSparkle, drawStar } from '../kit/ornaments'
import { drawCard, type BoxStyle, type Pen } from '../kit/pen'
import { avatarOf, getNetworkImage, type Picture } from '../kit/pictures'
import { coverOf, gradeOf, type Recommendation, type SharedPost } from '../records'

const width = 288
const middle = width / 2
const margin = 28
const column = 232
const blue = '#1C50C0'

/** Draws the coloured ground, the white sheet on which `paint` draws, and the footer. */
function dialogCard(ground: Ground, height: number, code: Picture | undefined, paint: (pen: Pen) => void) {
  const { heading, colors } = grounds[ground]
  return drawCard({ width, height }, (pen) => {
    pen.ground(pen.gradient(colors))
    pen.disc(268, 4, 62, 'rgba(255, 255, 255, 0.1)')
    pen.disc(262, height + 4, 84, 'rgba(255, 255, 255, 0.07)')
    pen.text([...heading].join(' '), middle, 33, { size: 17, weight: 600, color: '#fff', align: 'center' })
    for (const x of [82, 194]) drawSparkle(pen, x, 21, 12, 'rgba(255, 255, 255, 0.85)')
    pen.box(14, 52, 260, height - 130, '#fff', { radius: 12 })
    paint(pen)
    drawBrandFooter(pen, code)
  })
}

const picturesOf = (post: SharedPost, code: string) =>
  Promise.all([avatarOf(post.userImage), post.imageId, code].map((image) => getNetworkImage(image)))

/** Returns the baseline of what follows. */
function drawAuthor(pen: Pen, post: SharedPost, avatar?: Picture, ring?: BoxStyle['outline']) {
  pen.drawCircleImage(avatar, margin, 75, 16, ring)
  const y = avatar ? 95 : 75
  pen.paragraph(post.userName, 68, y, { size: 14 }, { width: 192 })
  return y + 35
}

/** The text from its first baseline, and the first photo below it. */
function drawBody(pen: Pen, post: SharedPost, y: number, photo: Picture | undefined, layout: Body) {
  const lines = pen.paragraph(
    post.comment,
    margin,
    y,
    { size: layout.size },
    { width: column, most: layout.most },
  )
  const top = lines ? y + lines * 20 - 10 : y
  if (photo) pen.drawCenterCrop(photo, margin, top, 234, layout.photoHeight, 6)
  else drawOpenBook(pen, middle - 60, (top + 462) / 2 - 60, 120, '#F0F4FA')
}

interface Body {
  size: number
  most: number
  photoHeight: number
}

export async function noteCard(note: SharedPost, codePath: string) {
  const [avatar, photo, code] = await picturesOf(note, codePath)
  return dialogCard('note', 540, code, (pen) =>
    drawBody(pen, note, drawAuthor(pen, note, avatar), photo, { size: 14, most: 5, photoHeight: 224 }),
  )
}

/** `sentence` is undefined for a clock-in that has no statistics, and empty when they are switched off. */
export async function clockCard(clock: SharedPost, sentence: string | undefined, codePath: string) {
  const [avatar, photo, code] = await picturesOf(clock, codePath)
  return dialogCard('clock', 540, code, (pen) => {
    let y = drawAuthor(pen, clock, avatar, ['#ccc', 0.5])
    const style = { size: 12, color: 'rgba(0, 0, 0, 0.63)' }
    y += 20 * pen.paragraph(sentence, margin, y, style, { width: column, most: 2 })
    pen.rule(margin, y - 10, 260, y - 10, '#ccc')
    drawBody(pen, clock, y + 10, photo, { size: sentence === undefined ? 14 : 12, most: 2, photoHeight: 234 })
  })
}

function drawHeading(pen: Pen, heading: string, y: number) {
  const half = pen.text(heading, middle, y, { size: 13, weight: 600, color: blue, align: 'center' }) / 2
  for (const x of [middle - half - 18, middle + half + 6]) pen.rule(x, y - 5, x + 12, y - 5, '#9DB5E8', 1)
}

function drawRecommendation(pen: Pen, book: Recommendation, grade: number, avatar?: Picture) {
  drawHeading(pen, '推荐语', 355)
  const y = 381
  pen.drawCircleImage(avatar, margin, 365, 12)
  const stars = 180 - pen.text(_statusBookReview[grade], 260, y, { size: 12, color: blue, align: 'right' })
  for (let star = 0; star < 5; star++)
    drawStar(pen, stars + star * 15, y - 11.5, 14, star <= grade ? '#FFB020' : '#E1E6EE')
  pen.paragraph(book.userName, 58, y, { size: 12 }, { width: stars - 62 })
  pen.paragraph(book.comment, margin, y + 25, { size: 12 }, { width: column, most: 3 })
}

export async function bookCard(book: Recommendation, price: string, codePath: string) {
  const grade = gradeOf(book)
  const [cover, avatar, code] = await Promise.all(
    [coverOf(book), grade < 0 ? '' : avatarOf(book.userImage), codePath].map((image) =>
      getNetworkImage(image),
    ),
  )
  return dialogCard('book', grade < 0 ? 414 : 540, code, (pen) => {
    pen.box(margin, 75, column, 80, '#F5F8FF', { radius: 4, outline: ['rgba(1, 153, 255, 0.44)', 2] })
    pen.shape('M7 0h66l7 9H0z', margin, 137, '#CFE0FF')
    pen.box(margin, 146, 80, 5, '#8FB2F6')
    if (cover) pen.drawCenterCrop(cover, 38, 65, 60, 75, 2)
    else drawPlainCover(pen, [38, 65, 60, 75], book.categoryName, book.author)
    pen.paragraph(book.categoryName, 108, 100, { size: 14, weight: 700 }, { width: 148 })
    pen.paragraph(book.author, 108, 120, { size: 12, color: '#666' }, { width: 148 })
    const priceWidth = pen.text(`￥${price}`, 108, 140, { size: 14, weight: 700, color: '#DD1111' })
    pen.text('/次', 113 + priceWidth, 140, { size: 10, color: '#DD1111' })
    drawHeading(pen, '内容介绍', 176)
    pen.paragraph(
      book.contentIntroduction,
      margin,
      195,
      { size: 12, color: '#666' },
      { width: column, most: 7 },
    )
    if (grade >= 0) drawRecommendation(pen, book, grade, avatar)
  })
}
