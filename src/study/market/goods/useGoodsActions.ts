import { computed, ref, type Ref } from 'vue'
import { createdOnceEach } from '@/foundation/async/createdOnceEach'
import { recordStep } from '@/foundation/async/recordStep'
import { useAction } from '@/foundation/async/useAction'
import { encodeFields, postJson, success } from '@/foundation/request'
import { showModal, showToast } from '@/runtime/overlays'
import { onShareAppMessage, openPage } from '@/runtime/pages'
import { listingStatus } from '@/shell/cards/studyListing'
import { positiveStock } from '../../common/listingRules'
import { studyPlatform } from '../../common/studyPlatform'
import type { useGoodsLists } from './useGoodsLists'
import { editAddress, type GoodsRow, type GoodsTab, type Operation } from './goodsRow'
import { productShare } from '../shareCards/productShare'

/** A change of one listing. */
interface Change {
  operation: string
  query: { listingId: string; status?: number }
  isDone: (goods: GoodsRow[]) => boolean
  text: string
}

export function useGoodsActions(
  tab: Readonly<Ref<GoodsTab>>,
  { loadAllGoods, takeOut }: ReturnType<typeof useGoodsLists>,
) {
  /** The row whose button was tapped last. */
  let selected: GoodsRow | undefined
  const copyVisible = ref(false)
  const copyStock = ref('1')

  const send = (operation: string, query: object) =>
    postJson(`/client/personalBookstore/listing/${operation}?${encodeFields(query)}`, {}, 'organizeNo')
  const copy = createdOnceEach(
    (query: { listingId: string; stock: number }) => send('copy', query),
    ({ listingId }) => listingId,
  )

  const take = recordStep({
    send: ({ operation, query }: Change) => send(operation, query),
    read: () => loadAllGoods(),
    isDone: (goods, { isDone }) => isDone(goods),
    done(reply, { query, text }) {
      // The other rows' buttons go on working while the lists are read again.
      if (reply) takeOut(query.listingId)
      showToast(text, { icon: 'success' })
    },
    goesOn: true,
  })
  const write = useAction((work: () => unknown) => work())
  const change = (step: Change) => write(() => take(step))
  const operating = write.busy
  const locked = computed(() => operating.value || copyVisible.value)

  async function toggleShelf(row: GoodsRow) {
    if (row.isPlatformOff && !row.canRelist) return showToast('请先完成申诉或联系平台处理')
    if (tab.value === 'sold' && !positiveStock(row.raw.stock))
      return openPage(editAddress(row, { inventory: 1, relist: 1 }))
    const { status, text, ...question } =
      tab.value === 'selling'
        ? { title: '下架商品', content: '确认下架当前商品吗？', status: listingStatus.off, text: '已下架' }
        : {
            title: '重新上架',
            content: '确认重新上架当前商品吗？',
            status: listingStatus.selling,
            text: '已重新上架',
          }
    const isDone = (goods: GoodsRow[]) => goods.some((one) => one.id === row.id && one.status === status)
    if (await showModal(question))
      await change({ operation: 'status', query: { listingId: row.id, status }, isDone, text })
  }

  async function remove({ id }: GoodsRow) {
    const isDone = (goods: GoodsRow[]) => goods.every((one) => one.id !== id)
    if (await showModal({ title: '删除商品', content: '删除后不可恢复，确认删除吗？' }))
      await change({ operation: 'delete', query: { listingId: id }, isDone, text: '已删除' })
  }

  function copyPublish() {
    copyStock.value = '1'
    copyVisible.value = true
  }

  async function confirmCopy() {
    if (operating.value || !copyVisible.value || !selected) return
    if (!positiveStock(copyStock.value)) return showToast('库存需为大于0的整数')
    const query = { listingId: selected.id, stock: Number(copyStock.value) }
    await write(async () => {
      if (!success(await copy(query))) return
      copyVisible.value = false
      showToast('复制发布成功', { icon: 'success' })
      void loadAllGoods()
    })
  }

  const share = useAction(studyPlatform.shareCurrentPage)

  const operations: Record<Operation, (row: GoodsRow) => unknown> = {
    edit: (row) => openPage(editAddress(row, tab.value === 'sold' ? { inventory: 1 } : {})),
    // Not awaited: a share that is left open must not block the other buttons.
    shareItem: () => void share(),
    toggleShelf,
    copyPublish,
    remove,
    showPlatformReason: ({ platformOffReason, platformOffTime }) =>
      showModal({
        title: '下架原因',
        content: platformOffReason + (platformOffTime && `\n处理时间：${platformOffTime}`),
        showCancel: false,
        confirmText: '我知道了',
      }),
    openRoomStatus: () => openPage('/pagesstudy/pages/roomStatus'),
  }

  const runItemAction = useAction((row: GoodsRow, operation: Operation) => {
    if (locked.value) return
    selected = row
    return operations[operation](row)
  })

  onShareAppMessage(() => productShare(selected))

  return { operating, locked, copyVisible, copyStock, runItemAction, confirmCopy }
}
