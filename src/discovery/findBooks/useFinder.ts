import { computed, ref } from 'vue'
import { titleId } from '@/foundation/records/bookCategory'
import { getBookListdian } from '@/foundation/records/bookQueries'
import { ensureRegion, findPosition, resumeRegion, takeStoredRegion } from '@/foundation/place/locationGate'
import { getData, success, type Rows } from '@/foundation/request'
import { store } from '@/foundation/store'
import { usePagedList } from '@/foundation/async/usePagedList'
import {
  canBorrowWarehouse,
  openWarehouseJoin,
} from '@/organisations/shared/warehouseAccess/warehouseAccessClient'
import { checkSystemEnableLocation } from '@/foundation/device/permission'
import { takeStorage, getStorage, removeStorage, setStorage } from '@/phone/storage'
import { showToast } from '@/runtime/overlays'
import { onLoad, onShow, onUnload, openPage, pageStack, replacePage, usePage } from '@/runtime/pages'
import { isMembersOnly, type Pavilion } from '@/foundation/records/bookWarehouse'
import { pavilionDetail, nearestPavilions } from '@/foundation/records/pavilions'
import type { TitleRow } from '@/shell/titleCard/titleRow'
import { useBookClasses } from './useBookClasses'

interface FinderQuery {
  /** A pavilion; without `from` the caller has left its record in storage. */
  code: string
  /** The page was opened by a link. */
  from: string
  /** 1: begins with used books. */
  finishedStatus: string
  inviterShareBookNo: string
}

/** Pages leave the pavilion here in which books are looked for. */
const handOver = 'warseAddressfind'
const leftPavilion = () => getStorage(handOver) || undefined

/** One pavilion and its books. `backInChooser` tells whether the reader is choosing another one, and looks again. */
export function useFinder(backInChooser: () => boolean) {
  const page = usePage()
  const query = page.query as Partial<FinderQuery>
  const pavilion = ref<Pavilion>()
  /** "noPlace": no pavilion and no position; "barred": the reader has to join it first. */
  const state = ref<'books' | 'locating' | 'noPlace' | 'failed' | 'barred'>('books')
  /** 0 shared books, 1 used ones. */
  const finishedStatus = ref(Number(query.finishedStatus) === 1 ? 1 : 0)
  const showsUsed = computed(() => finishedStatus.value === 1)
  let awaitsRegion = false

  const classes = useBookClasses(reload, () => !showsUsed.value)

  const books = usePagedList<TitleRow>(
    async (pageNum) => {
      const { warehouseCode } = pavilion.value ?? {}
      if (!warehouseCode) return { resultCode: '000000', data: [] }
      const type = showsUsed.value ? 6 : 2
      const regionId = store.quyu
      if (!classes.bestSelling.value)
        return getBookListdian(
          { ...classes.filter.value, warehouseCode, type, isBorrow: 1, regionId },
          pageNum,
        )
      const fields = {
        pageNum,
        pageSize: 10,
        isBorrow: showsUsed.value ? 3 : 1,
        warehouseCode,
        regionId,
        stock: 1,
        type,
      }
      return getData<Rows<TitleRow>>('/client/bookCategoryQuery/bestSelling', fields, 'organizeNo')
    },
    { key: titleId },
  )

  function reload() {
    return books.reload({ clear: true })
  }

  function loadAll() {
    awaitsRegion = false
    void classes.load()
    return reload()
  }

  function show(next?: Pavilion) {
    pavilion.value = next
    state.value = 'books'
    // Once the page has gone, another one may have left its pavilion there.
    if (next && pageStack.includes(page)) setStorage(handOver, next)
  }

  /** Changes to another pavilion; tab and classes stay. Behind a barred one no classes have loaded yet. */
  function takeOver(next?: Pavilion) {
    show(next)
    void classes.load()
    return reload()
  }

  async function loadWithRegion() {
    if (await ensureRegion({ from: 'findbooks' })) return loadAll()
    awaitsRegion = true
  }

  async function openByCode(warehouseCode: string) {
    const reply = await pavilionDetail(warehouseCode)
    if (!success(reply)) return void (state.value = 'failed')
    if (!reply.data) return replacePage('/pageshome/pages/findBooks')
    show(reply.data)
    // The way back from there must not lead there again.
    if (!(await enter()) && !page.isReopened) await openWarehouseJoin(warehouseCode, reply.data.ownerId)
  }

  /** Shows the books to those who may borrow them. */
  async function enter() {
    const warehouseCode = pavilion.value?.warehouseCode ?? ''
    const mayBorrow =
      !isMembersOnly(pavilion.value) || (await canBorrowWarehouse(warehouseCode).catch(() => false))
    state.value = mayBorrow ? 'books' : 'barred'
    if (mayBorrow) void loadWithRegion()
    return mayBorrow
  }

  /** The pavilion nearest to the phone. */
  async function locate() {
    state.value = 'locating'
    const position = await findPosition('xitondinweifind')
    const located = position?.latitude !== undefined
    const reply = located ? await nearestPavilions(position) : undefined
    // One may have been chosen by hand meanwhile.
    if (pavilion.value) return
    if (success(reply)) return takeOver(reply.data?.[0])
    state.value = located ? 'failed' : 'noPlace'
    if (position && !located) showToast('未获取到您的位置')
  }

  function resolvePavilion() {
    const left = leftPavilion()
    return left ? takeOver(left) : locate()
  }

  async function begin() {
    removeStorage('xitondinweifind')
    takeStoredRegion()
    if (query.inviterShareBookNo) store.setValue('inviterShareBookNo', query.inviterShareBookNo)
    if (!store.loginStatus) {
      void reload()
      return openPage('/pages/index/login')
    }
    if (query.code) {
      const left = query.from ? undefined : leftPavilion()
      if (!left) return openByCode(query.code)
      show(left)
      return loadWithRegion()
    }
    void classes.load()
    return resolvePavilion()
  }

  onLoad(begin)

  onShow(async () => {
    if (takeStorage('refresh'))
      return replacePage('/pageshome/pages/findBooks', {
        code: leftPavilion()?.warehouseCode,
        finishedStatus: 1,
      })
    if (await resumeRegion()) await loadAll()
    if (store.loginStatus) {
      if (takeStorage('shuaxinfind')) await begin()
      if (awaitsRegion) await loadAll()
    }
    // Another region may have been chosen there.
    if (backInChooser() && leftPavilion()) await takeOver(leftPavilion())
    if (takeStorage('gowarehouse') && leftPavilion()) await takeOver(leftPavilion())
    if (!pavilion.value && getStorage('xitondinweifind') && (await checkSystemEnableLocation()))
      await locate()
    if (state.value === 'barred') await enter()
    if (books.state.value === 'failed') await books.loadMore()
  })

  onUnload(() => (['shuaxinfind', 'xitondinweifind', 'gowarehouse'] as const).forEach(removeStorage))

  return {
    query,
    pavilion,
    state,
    finishedStatus,
    showsUsed,
    classes,
    books,
    reload,
    takeOver,
    locate,
    begin,
  }
}
