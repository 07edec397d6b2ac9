import { reactive, ref, shallowRef } from 'vue'
import { recordStep } from '@/foundation/async/recordStep'
import { useAction } from '@/foundation/async/useAction'
import { useLeaving } from '@/foundation/navigation/useLeaving'
import { useUnsaved } from '@/foundation/navigation/useUnsaved'
import type { Sparse } from '@/foundation/records/sparse'
import { getData, postJson, success } from '@/foundation/request'
import {
  bookstoreIdOf,
  evaluateIdOf,
  isReviewed,
  studyDelivery,
  studyItems,
  type StudyOrder,
} from '@/orders/shared/studyOrder'
import { showToast } from '@/runtime/overlays'
import { replacePage, usePage } from '@/runtime/pages'
import { uploadPhotos, type StudyPhoto } from '../../common/studyPhotos'
import type { PersonalBookstore } from '../../shared/personalBookstore'
import type { NewStudyReview } from './studyReview'

type OrderDetail = Sparse<{
  order: StudyOrder
  bookstore: PersonalBookstore
  evaluate_id: string
  evaluateId: string
}>

const goodsOf = (order: StudyOrder, bookstore?: PersonalBookstore | null) => ({
  storeName: bookstore?.bookstoreName || '个人书房',
  deliveryText: studyDelivery(order),
  products: studyItems(order).map((item, place) => ({
    id: item.id || item.listingId || String(place),
    name: item.productName || '订单商品',
    quantity: Number(item.quantity) || 1,
    cover: item.productImages,
  })),
})

export function useOrderReview() {
  const page = usePage()
  const leave = useLeaving()
  const orderId = page.query.id || page.query.orderId || ''

  const goods = shallowRef<ReturnType<typeof goodsOf>>()
  const loadError = ref('')
  const form = reactive({
    goodsScore: 5,
    tradeScore: 5,
    selectedTags: [] as string[],
    content: '',
    images: [] as StudyPhoto[],
    anonymous: false,
  })
  useUnsaved(() => form)

  const askOrder = () => getData<OrderDetail>('/client/personalBookstore/order/detail', { orderId }, 'wutip')

  const loadOrder = useAction(async () => {
    if (!orderId) return
    loadError.value = ''
    const reply = await askOrder()
    if (!success(reply)) return (loadError.value = '订单信息加载失败，请重试')
    const { order, bookstore, ...beside } = reply.data ?? {}
    if (!order?.id || !studyItems(order).length) return (loadError.value = '未获取到订单商品，请重试')

    const evaluateId = evaluateIdOf(order) || evaluateIdOf(beside)
    const bookstoreId = bookstoreIdOf(order) || bookstore?.id || ''
    if (!evaluateId && !isReviewed(order)) goods.value = goodsOf(order, bookstore)
    else await replacePage('/pagesstudy/pages/rating', { bookstoreId, evaluateId })
  })

  function toggleTag(tag: string) {
    const others = form.selectedTags.filter((chosen) => chosen !== tag)
    form.selectedTags = form.selectedTags.includes(tag) ? others : [...others, tag]
  }

  const post = recordStep({
    send: (review: NewStudyReview) => postJson('/client/personalBookstore/review/add', review, 'organizeNo'),
    async read() {
      const reply = await askOrder()
      const { order, ...beside } = reply.data ?? {}
      return success(reply) && order ? isReviewed(order) || !!evaluateIdOf(beside) : undefined
    },
    isDone: (reviewed) => reviewed,
    done() {
      showToast('评价成功', { icon: 'success' })
      return leave(700)
    },
  })

  // Busy until the page has left, so that the review can't be sent a second time.
  const submit = useAction(async () => {
    if (!goods.value) return showToast('请先加载订单信息')
    const imageIds = await uploadPhotos(form.images.map(({ url }) => url))
    if (!imageIds) return
    await post({
      orderId,
      productMatchScore: form.goodsScore,
      tradeExperienceScore: form.tradeScore,
      reviewTags: form.selectedTags.join(','),
      content: form.content.trim(),
      imageIds: JSON.stringify(imageIds),
      anonymous: form.anonymous,
    })
  })

  return { orderId, goods, loadError, form, loadOrder, toggleTag, submit }
}
