import { watch, type Ref } from 'vue'
import { removeLocalFile } from '@/phone/localFiles'
import { onShareAppMessage } from '@/runtime/pages'
import { drawCard } from '@/sharecards/kit/pen'
import { useLocalFile } from '@/sharecards/kit/useLocalFile'
import { colors } from '@/theme/tokens'
import { defaultRoomName, storedUser } from '../../room/owner'
import { storefrontPath } from '../shareCards/publishedBookShare'
import { mapSummary, type Rating, type RatingSummary } from './studyReview'

const drawShareCard = (roomName: string, { score, stars, reviewCount }: Rating) =>
  drawCard({ width: 500, height: 400, scale: 1 }, (pen) => {
    const centred = { align: 'center', color: colors.brand.DEFAULT } as const
    pen.ground(colors.page)
    pen.box(18, 18, 464, 364, colors.white)
    pen.box(18, 18, 464, 8, colors.brand.DEFAULT)
    pen.text(roomName, 250, 94, { ...centred, size: 30, weight: 700, color: colors.ink, maxWidth: 424 })
    pen.text(score, 250, 218, { ...centred, size: 76, weight: 700 })
    pen.text('书房评分', 250, 256, { ...centred, size: 20, color: '#727b87' })
    pen.text('★'.repeat(stars).padEnd(5, '☆'), 250, 310, { ...centred, size: 34 })
    pen.text(`共${reviewCount}个评分`, 250, 345, { ...centred, size: 17, color: '#8b939e' })
  })

/** The owner's chat card; its picture is drawn again after every summary. */
export function useRatingShare(summary: Ref<RatingSummary | undefined>) {
  const shareImagePath = useLocalFile()

  watch(summary, async (figures = {}, _, onCleanup) => {
    let stale = false
    onCleanup(() => (stale = true))
    const name = figures.bookstoreName || defaultRoomName()
    const path = await drawShareCard(name, mapSummary(figures)).catch(() => '')
    if (stale) removeLocalFile(path)
    else if (path) shareImagePath.value = path
  })

  onShareAppMessage(() => ({
    title: `我的个人书房评分${mapSummary(summary.value ?? {}).score}，来看看吧`,
    path: storefrontPath(storedUser()),
    imageUrl: shareImagePath.value || undefined,
  }))
}
