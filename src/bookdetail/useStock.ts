import { computed, reactive, ref, shallowRef } from 'vue'
import { latest } from '@/foundation/async/latest'
import { fixed } from '@/foundation/money'
import { getData, success } from '@/foundation/request'
import { store } from '@/foundation/store'
import type { PavilionStockRow } from '@/foundation/records/bookItem'
import {
  firstOffered,
  freeOfGrade,
  gradeOffers,
  gradesByPrice,
  usedCopies,
} from '@/foundation/records/fineness'
import { secondTypes, type SecondType } from './shared/usePavilionStock'
import { emptyStudyInventory, loadStudyInventory } from './studyInventory'
import type { PageState } from './useBookPage'

const sum = (rows: PavilionStockRow[], count: (row: PavilionStockRow) => number) =>
  rows.reduce((total, row) => total + (Number(count(row)) || 0), 0)

/** Two decimals; an empty text for what is no number. */
const kilometres = (distance: unknown) =>
  Number.isFinite(parseFloat(String(distance))) ? fixed(String(distance)) : ''

/** What pavilions and personal studies have of the title, how near and for how much. */
export function useStock(page: PageState) {
  /** Copies lent free and for rent, and copies for sale, over all pavilions or in that of the page. */
  const freeBookNum = ref(0)
  const notFreeBookNum = ref(0)
  /** Until the pavilions have answered, what the title's own record says. */
  const soldInPavilions = ref<number>()
  const secondHandBookNum = computed(() => soldInPavilions.value ?? usedCopies(page.data ?? {}))
  /** Kilometres to the nearest pavilion with a copy to borrow, and with one to buy; empty when unknown. */
  const bookDistance = ref({ shareDistance: '', secondHandDistance: '' })
  const studyBookInventory = shallowRef(emptyStudyInventory())

  /** Sold from several places: pavilions of the region and personal studies. */
  const hasStudies = () => !page.findBooks && !page.isScanBook

  async function ask(secondType: SecondType) {
    const { latitude, longitude } = page.userPosition
    const reply = await getData<PavilionStockRow[]>('/client/bookItem/queryItemByWarehouse', {
      categoryId: page.id,
      warehouseCode: page.findBooks ? page.findwarehouseCode : '',
      secondType,
      secondHandFineness: '',
      latitude,
      longitude,
    })
    return { rows: success(reply) ? (reply.data ?? []) : undefined }
  }

  /** What has answered, be it with a failure. Loans don't wait for what is sold, which a slow request can hold up. */
  const answered = reactive({ loans: false, sales: false, studies: false })
  const isLoanCounted = computed(() => answered.loans)
  const isSaleCounted = computed(() => answered.sales && answered.studies)

  const newestLoans = latest()
  async function loadLoans() {
    const answer = await newestLoans(ask(secondTypes.borrow))
    if (!answer) return
    answered.loans = true
    const { rows } = answer
    if (!rows) return
    freeBookNum.value = sum(rows, ({ freeBookCount }) => freeBookCount)
    notFreeBookNum.value = sum(rows, ({ notFreeBookCount }) => notFreeBookCount)
    bookDistance.value.shareDistance = kilometres(rows[0]?.distance)
  }

  const newestSales = latest()
  async function loadSales() {
    const answer = await newestSales(ask(secondTypes.buy))
    if (!answer) return
    answered.sales = true
    const { rows } = answer
    if (!rows) return
    soldInPavilions.value = sum(rows, usedCopies)
    bookDistance.value.secondHandDistance = kilometres(rows[0]?.distance)
  }

  const newestStudies = latest()
  async function loadStudyBookInventory() {
    const inventory = await newestStudies(
      hasStudies() ? loadStudyInventory(page.id, page.userPosition) : Promise.resolve(emptyStudyInventory()),
    )
    if (!inventory) return
    answered.studies = true
    studyBookInventory.value = inventory
  }

  const loadStock = () => Promise.all([loadLoans(), loadSales(), loadStudyBookInventory()])

  /** What the title costs in each condition, and the position of the first one that is in stock. */
  const zhekouvalue2 = computed(() => {
    const { data } = page
    return data && Number.isFinite(parseFloat(String(data.secondPrice)))
      ? gradeOffers(data, store.zhekouvalue)
      : []
  })
  const erShouindex = computed(() => firstOffered(zhekouvalue2.value))

  const studies = computed(() => (hasStudies() ? studyBookInventory.value : emptyStudyInventory()))
  const availablePurchaseCount = computed(
    () => secondHandBookNum.value + (Number(studies.value.stockCount) || 0),
  )

  const purchaseStartingPrice = computed(() => {
    const { data = {} } = page
    const grades = gradesByPrice.filter((code) => freeOfGrade(data, code) > 0)
    return lowest([...grades.map((code) => zhekouvalue2.value[code - 1]?.price), studies.value.minPrice])
  })

  const purchaseNearestDistance = computed(() =>
    lowest([
      secondHandBookNum.value > 0 ? bookDistance.value.secondHandDistance : '',
      studies.value.nearestDistanceKm,
    ]),
  )

  return {
    freeBookNum,
    notFreeBookNum,
    secondHandBookNum,
    bookDistance,
    studyBookInventory,
    zhekouvalue2,
    erShouindex,
    availablePurchaseCount,
    purchaseStartingPrice,
    purchaseNearestDistance,
    isLoanCounted,
    isSaleCounted,
    loadStock,
    loadStudyBookInventory,
  }
}

/** The smallest of the given figures with two decimals; an empty text when there is none. */
function lowest(figures: unknown[]) {
  const known = figures.map((figure) => parseFloat(String(figure))).filter(Number.isFinite)
  return known.length ? fixed(Math.min(...known)) : ''
}
