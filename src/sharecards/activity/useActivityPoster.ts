import { onScopeDispose, ref } from 'vue'
import { useAction } from '@/foundation/async/useAction'
import { wait } from '@/foundation/async/wait'
import { removeLocalFile } from '@/phone/localFiles'
import { hideLoading, showLoading, showToast } from '@/runtime/overlays'
import { getActiveQrcode } from '../kit/activityCode'
import { drawCard } from '../kit/pen'
import { getNetworkImage, needPicture, type Picture } from '../kit/pictures'
import { useLocalFile } from '../kit/useLocalFile'
import { activityContent, picturesOf, summaryContent, type PosterActivity } from './posterContent'
import { layOutPoster } from './posterLayout'

const kinds = {
  activity: {
    contentOf: activityContent,
    load: (image: string) => needPicture([image]),
    type: 'jpeg',
    maxRetries: 0,
    overlayLimit: 5000,
    crossOrigin: '图片跨域，无法生成海报',
  },
  summary: {
    contentOf: summaryContent,
    // A picture that can't be had only leaves a gap.
    load: (image: string) => getNetworkImage([image], 10_000),
    type: 'png',
    maxRetries: 3,
    overlayLimit: 10_000,
    crossOrigin: '图片跨域，无法生成',
  },
} as const
type Kind = (typeof kinds)[keyof typeof kinds]

/** Makes an activity's poster, or that of its summary once one is written. */
export function useActivityPoster() {
  const showPreview = ref(false)
  const generatedImageSrc = useLocalFile()
  const imageCache = new Map<string, Picture>()
  let unmounted = false
  onScopeDispose(() => {
    unmounted = true
    if (share.busy.value) hideLoading()
  })

  async function layOut(kind: Kind, activity: PosterActivity, qrcodeUrl: string) {
    const content = kind.contentOf(activity)
    const preload = picturesOf(content).map(async (image) => {
      const picture = imageCache.get(image) ?? (await kind.load(image))
      if (picture) imageCache.set(image, picture)
    })
    const [code] = await Promise.all([
      kind === kinds.activity ? needPicture(qrcodeUrl) : undefined,
      ...preload,
    ])
    return layOutPoster(content, imageCache, code)
  }

  /** Resolves with the stage that failed, when another try may help. */
  async function attempt(kind: Kind, activity: PosterActivity, qrcodeUrl: string) {
    showLoading('绘制中...')
    const layout = await layOut(kind, activity, qrcodeUrl).catch(() => undefined)
    if (unmounted) return
    if (!layout) return '初始化失败'
    let painted = false
    const limit = setTimeout(hideLoading, kind.overlayLimit)
    try {
      const path = await drawCard({ ...layout, type: kind.type }, (pen) => {
        layout.paint(pen)
        painted = true
      })
      if (unmounted) return void removeLocalFile(path)
      generatedImageSrc.value = path
      showPreview.value = true
      hideLoading()
    } catch (error) {
      if (!painted) return '绘制失败'
      if (error instanceof DOMException) showToast(kind.crossOrigin, { duration: 3000 })
      else showToast('绘制失败，请重试')
    } finally {
      clearTimeout(limit)
    }
  }

  const share = useAction(async (activity: PosterActivity, inviterUserId: string = '') => {
    const kind = Number(activity.summaryStatus) === 2 ? kinds.summary : kinds.activity
    const code = await getActiveQrcode('signUp', activity.id, inviterUserId)
    for (let retryCount = 0; code && !unmounted; retryCount++) {
      const stage = await attempt(kind, activity, code.qrcodeUrl)
      if (!stage) return
      if (!kind.maxRetries)
        return showToast(stage === '初始化失败' ? '资源加载失败，请重试' : '绘制失败，请重试')
      if (retryCount === kind.maxRetries) return showToast(`${stage}，请检查网络后重试`, { duration: 3000 })
      showToast(`${stage}，正在重试...`, { duration: 2000 })
      await wait(2000)
    }
  })

  return { showPreview, generatedImageSrc, share }
}
