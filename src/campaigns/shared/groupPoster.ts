import { drawCard } from '@/sharecards/kit/pen'
import { getNetworkImage } from '@/sharecards/kit/pictures'
import { colors } from '@/theme/tokens'

/** Three covers fill the poster. */
const mostCovers = 3

/** The picture of a group buy's share card. Resolves with its local file; throws on failure. */
export async function drawGroupPoster(imageId: string[], minGroupPrice: string) {
  const covers = await Promise.all(imageId.slice(0, mostCovers).map((id) => getNetworkImage(id, 8000)))
  return drawCard({ width: 210, height: 180, scale: 3 }, (pen) => {
    pen.ground('#fff')
    pen.text('🔥 限时拼团', 105, 30, { size: 15, align: 'center' })
    covers.forEach((cover, at) => {
      pen.box(10 + 68 * at, 45, 55, 73, colors.mute)
      pen.picture(cover, 10 + 68 * at, 45, 55, 73)
    })
    pen.box(10, 133, 190, 30, 'rgb(235,70,41)')
    const call = minGroupPrice ? `最低¥${minGroupPrice}元 立即参团` : '立即参团'
    pen.text(call, 105, 153, { size: 14, color: '#fff', align: 'center', maxWidth: 182 })
  })
}
