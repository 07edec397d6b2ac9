import { computed, ref, type Ref } from 'vue'
import { createdOnceEach } from '@/foundation/async/createdOnceEach'
import { useAction } from '@/foundation/async/useAction'
import { encodeFields, postJson, success } from '@/foundation/request'
import { showModal, showToast } from '@/runtime/overlays'
import { onShareAppMessage, openPage } from '@/runtime/pages'
import { positiveStock } from '../../common/listingRules'
import { studyPlatform } from '../../common/studyPlatform'
import { editAddress, listStatus, type GoodsRow, type GoodsTab, type Operation } from './goodsRow'
import { productShare } from '../shareCards/productShare'

export function useGoodsActions(tab: Readonly<Ref<GoodsTab>>, reload: () => unknown) {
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

  const change = useAction(async (request: () => ReturnType<typeof copy>, done: string) => {
    if (!success(await request())) return
    copyVisible.value = false
    showToast(done, { icon: 'success' })
    // Until the rows are there anew, their buttons belong to what they were.
    await reload()
  })
  const operating = change.busy
  const locked = computed(() => operating.value || copyVisible.value)

  async function toggleShelf(row: GoodsRow) {
    if (row.isPlatformOff && !row.canRelist) return showToast('请先完成申诉或联系平台处理')
    if (tab.value === 'sold' && !positiveStock(row.raw.stock))
      return openPage(editAddress(row, { inventory: 1, relist: 1 }))
    const { status, done, ...question } =
      tab.value === 'selling'
        ? { title: '下架商品', content: '确认下架当前商品吗？', status: listStatus.off, done: '已下架' }
        : {
            title: '重新上架',
            content: '确认重新上架当前商品吗？',
            status: listStatus.selling,
            done: '已重新上架',
          }
    if (await showModal(question)) await change(() => send('status', { listingId: row.id, status }), done)
  }

  async function remove({ id }: GoodsRow) {
    if (await showModal({ title: '删除商品', content: '删除后不可恢复，确认删除吗？' }))
      await change(() => send('delete', { listingId: id }), '已删除')
  }

  function copyPublish() {
    copyStock.value = '1'
    copyVisible.value = true
  }

  async function confirmCopy() {
    if (operating.value || !copyVisible.value || !selected) return
    if (!positiveStock(copyStock.value)) return showToast('库存需为大于0的整数')
    const query = { listingId: selected.id, stock: Number(copyStock.value) }
    await change(() => copy(query), '复制发布成功')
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
