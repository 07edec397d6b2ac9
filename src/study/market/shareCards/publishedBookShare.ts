import { fixed, type Amount } from '@/foundation/money'
import type { Sparse } from '@/foundation/records/sparse'
import { addressOf, type ShareContent } from '@/runtime/pages'
import { drawCard, measure, type Pen } from '@/sharecards/kit/pen'
import { getNetworkImage, type Picture } from '@/sharecards/kit/pictures'
import { breakTextLines } from '@/sharecards/kit/wrapping'
import { colors } from '@/theme/tokens'

type PublishedBook = Sparse<{ id: string; name: string; price: Amount; cover: string }>
type Sharer = Sparse<{ userId: string; shareBookNo: string }>

const unnamed = '未命名图书'
const ink = '#24344d'

/** The sharer's storefront, with the sharer as inviter. */
export const storefrontPath = ({ userId, shareBookNo }: Sharer) =>
  addressOf('pageshome/pages/other/persionCenter', {
    from: 'share',
    userId: userId ?? '',
    inviterShareBookNo: shareBookNo ?? '',
  })

/** One book leads to its listing, several to the storefront. */
export function publishedBookShare(
  books: readonly PublishedBook[],
  sharer: Sharer,
  imageUrl: string,
): ShareContent {
  if (books.length > 1)
    return { title: `我的书房新上架了${books.length}本书，来挑挑吧`, path: storefrontPath(sharer), imageUrl }
  const { id, name, price } = books[0] ?? {}
  const bareName = (name || unnamed).replace(/^《|》$/g, '')
  return {
    title: `《${bareName}》转卖中，¥${Number(fixed(Number(price) || 0))}，来看看吧`,
    path: addressOf('pagesstudy/pages/productDetail', { from: 'share', id: id ?? '' }),
    imageUrl,
  }
}

interface Box {
  x: number
  y: number
  width: number
  height: number
}

function drawName(pen: Pen, { name }: PublishedBook, at: Omit<Box, 'height'>, size: number, most: number) {
  const style = { size, color: ink }
  const widthOf = measure(style)
  const lines = breakTextLines((name || unnamed).replace(/\s+/g, ' '), at.width, widthOf)
  if (lines.length > most) {
    const last = [...lines[most - 1]!]
    while (last.length && widthOf(`${last.join('')}…`) > at.width) last.pop()
    lines.splice(most - 1, Infinity, `${last.join('')}…`)
  }
  pen.lines(lines, at.x, at.y, size * 1.5, style)
}

function drawCover(pen: Pen, book: PublishedBook, cover: Picture | undefined, { x, y, width, height }: Box) {
  pen.box(x, y, width, height, '#e2ecfa')
  if (cover) {
    const scale = Math.min(width / cover.width, height / cover.height)
    const [wide, high] = [cover.width * scale, cover.height * scale]
    return pen.picture(cover, x + (width - wide) / 2, y + (height - high) / 2, wide, high)
  }
  pen.box(x, y, 6, height, colors.brand.DEFAULT)
  drawName(pen, book, { x: x + 18, y: y + 42, width: width - 36 }, width > 160 ? 25 : 18, 4)
}

/** The card's picture with up to three covers. Resolves with a local file; throws when the export fails. */
export async function drawPublishedBookShare(books: readonly PublishedBook[]) {
  const shown = books.slice(0, 3)
  const covers = await Promise.all(shown.map(({ cover }) => getNetworkImage(cover, 8000)))
  return drawCard({ width: 500, height: 400, scale: 2 }, (pen) => {
    pen.ground(colors.page)
    if (shown.length === 1)
      return drawCover(pen, shown[0]!, covers[0], { x: 140, y: 42, width: 220, height: 316 })

    pen.text(`新上架${books.length}本书`, 28, 44, { size: 26, color: ink })
    const [width, height] = shown.length === 2 ? [180, 240] : [132, 204]
    const [gap, y] = [24, 80]
    const left = (pen.width - shown.length * (width + gap) + gap) / 2
    shown.forEach((book, index) => {
      const x = left + index * (width + gap)
      drawCover(pen, book, covers[index], { x, y, width, height })
      drawName(pen, book, { x, y: y + height + 28, width }, 18, 2)
    })
  })
}
