import { avatarDefault } from '@/foundation/format/avatarDefault'
import type { LoginRecord } from '@/foundation/records/user'
import { productName, slogan } from '../kit/brand'
import { drawCard, type Pen } from '../kit/pen'
import { getNetworkImage, needPicture } from '../kit/pictures'

/** What differs between the posters of a run. All positions are those of the whole poster, 288 by 462. */
export interface PosterTemplate {
  /** Paints the picture and its texts; it is cut off outside the 248 by 346 at (20, 38). */
  picture(pen: Pen): void
  /** Adds to the footer. */
  footer?(pen: Pen): void
  /** Colour of the product's name, and its baseline; the slogan stands 20 below. */
  brand?: { color: string; y: number }
}

/** Loads what all posters of a user share, and resolves with the function that draws one of them. */
export async function posterFrame({ userImage, nickName }: LoginRecord, codePath: string) {
  const [portrait, code] = await Promise.all([getNetworkImage(userImage, 8000), needPicture(codePath)])
  const avatar = portrait ?? (await getNetworkImage(avatarDefault()))

  return ({ picture, footer, brand = { color: '#888888', y: 416 } }: PosterTemplate) =>
    drawCard({ width: 288, height: 462 }, (pen) => {
      pen.ground('#fff')
      pen.drawCircleImage(avatar, 20, 10, 9.5)
      pen.paragraph(nickName, 46, 23, { size: 12, weight: 500, color: '#6D7278' }, { width: 222 })
      pen.with((context) => {
        context.roundRect(20, 38, 248, 346, 8)
        context.clip()
        picture(pen)
      })
      pen.picture(code, 20, 401, 42, 42)
      pen.text(productName, 73, brand.y, { size: 15, weight: 700, color: brand.color })
      pen.text(slogan, 73, brand.y + 20, { size: 12, weight: 500, color: '#888888' })
      footer?.(pen)
    })
}
