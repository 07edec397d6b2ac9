import { computed, reactive, ref, watch } from 'vue'
import { recordStep } from '@/foundation/async/recordStep'
import { useAction } from '@/foundation/async/useAction'
import { useLastTap } from '@/foundation/async/useLastTap'
import { wait } from '@/foundation/async/wait'
import { useLeaving } from '@/foundation/navigation/useLeaving'
import { useUnsaved } from '@/foundation/navigation/useUnsaved'
import { postJson } from '@/foundation/request'
import { fitted } from '@/foundation/textLimit'
import { hideLoading, showLoading, showToast } from '@/runtime/overlays'
import { pageStack, usePage } from '@/runtime/pages'
import { readTakenOrder } from '../shared/takenOrder'
import type { NewEvaluation } from './orderEvaluation'
import { useRatingVideo } from './useRatingVideo'

export const longestText = 200

/** What the reader has filled in, and sending it once. `photosLeft` tells how many pictures could not be uploaded. */
export function useRatingForm(photosLeft: () => number) {
  const page = usePage()
  const leave = useLeaving()
  const { id: orderId = '', warehouseCode = '', orderType } = page.query
  const form = reactive({
    anonymous: false,
    envScore: 0,
    serviceScore: 0,
    tags: new Set<string>(),
    content: '',
    pictures: [] as string[],
  })
  const picturesUploading = ref(false)
  const film = useRatingVideo()
  useUnsaved(() => [form, [...form.tags], film.video.path])
  const uploading = computed(() => picturesUploading.value || film.video.uploading)

  watch(
    () => form.content,
    (text) => (form.content = fitted(text, longestText)),
  )

  function toggleTag(tag: string) {
    if (!form.tags.delete(tag)) form.tags.add(tag)
  }

  function fault() {
    if (!form.envScore) return '请对环境进行评分'
    if (!form.serviceScore) return '请对服务进行评分'
    if (!form.content.trim()) return '请输入评价内容'
    if (uploading.value) return
    if (photosLeft()) return '有图片上传失败，请重试或删除'
    if (film.video.path && !film.video.id) return '视频上传失败，请重新添加或删除'
  }

  /** An order is rated once. */
  const rate = recordStep({
    async send(rating: NewEvaluation) {
      showLoading('提交中...')
      const reply = await postJson('/client/orderEvaluation/add', rating)
      hideLoading()
      return reply
    },
    read: () => readTakenOrder(orderType === 'borrow' ? 'borrow' : 'second', orderId),
    isDone: ({ evaluateId }) => !!evaluateId,
    done() {
      showToast('提交成功')
      return leave(1000)
    },
  })

  const send = useAction(async () => {
    while (uploading.value && pageStack.includes(page)) await wait(100)
    if (!pageStack.includes(page)) return
    // Once more: an upload may have failed, or the text been deleted, since the tap.
    const wrong = fault()
    if (wrong) return showToast(wrong)
    await rate({
      orderId,
      warehouseCode,
      orderType: orderType === 'borrow' ? 1 : 2,
      envScore: form.envScore,
      serviceScore: form.serviceScore,
      otherTag: [...form.tags].join('、'),
      content: form.content,
      imageUrls: form.pictures.join(','),
      videoUrls: film.video.id,
      coverImageId: film.video.coverId,
      isAnonymous: form.anonymous ? 1 : 0,
    })
  })
  const sendSoon = useLastTap(800, send)

  function submit() {
    const wrong = fault()
    if (wrong) showToast(wrong)
    else sendSoon()
  }

  const sending = computed(() => sendSoon.waiting.value || send.busy.value)
  return { form, toggleTag, picturesUploading, film, uploading, submit, sending }
}
