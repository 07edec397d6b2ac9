import { ref, shallowRef } from 'vue'
import { latest } from '@/foundation/async/latest'
import type { Pavilion } from '@/foundation/records/bookWarehouse'
import { getData } from '@/foundation/request'
import { rowsOf } from '@/foundation/request/rowsOf'
import {
  dealStates,
  dealTypes,
  queryUnQualified,
  type UnQualified,
  type UnQualifiedFilter,
} from '../unQualified'
import { waitingToShip } from './unpaidShipBacks'

export const sectionTitles = {
  undecided: '待处理',
  toFetch: '待取回',
  toShip: '待寄回',
  shipped: '已寄出',
  history: '处理记录',
}

/** A section. */
export type Leibie = keyof typeof sectionTitles

/** In the order in which they are loaded and shown. */
const filters: [Leibie, UnQualifiedFilter][] = [
  ['undecided', { dealStatus: dealStates.waiting }],
  ['toFetch', { dealStatus: dealStates.decided, dealType: dealTypes.fetch }],
  ['toShip', waitingToShip],
  ['shipped', { dealStatus: dealStates.shipped, dealType: dealTypes.shipBack }],
  ['history', { queryType: 'history' }],
]

interface Section {
  leibie: Leibie
  cancelBook: UnQualified[]
  isClose: boolean
}

/** The five lists of the to-handle view; draw them with `toHandleView.vue`. */
export function useToHandle() {
  /** The sections that have arrived. */
  const sections = shallowRef<Section[]>([])
  const state = ref<'loading' | 'failed' | 'loaded'>('loading')
  const scData = shallowRef<Pavilion>()
  const newest = latest()

  async function loadPavilion() {
    const fields = { status: 1, cityDefaultType: 1 }
    const pavilions = rowsOf(await getData<Pavilion[]>('/client/bookWarehouse/queryWithOutPage', fields))
    if (pavilions) scData.value = pavilions[0]
  }

  async function getCancelData() {
    sections.value = []
    state.value = 'loading'
    void loadPavilion()
    for (const [leibie, filter] of filters) {
      const answer = await newest(queryUnQualified(filter).then((reply) => ({ cancelBook: rowsOf(reply) })))
      if (!answer) return
      const { cancelBook } = answer
      if (!cancelBook) return void (state.value = 'failed')
      sections.value = [
        ...sections.value,
        { leibie, cancelBook, isClose: leibie === 'history' || !cancelBook.length },
      ]
    }
    state.value = 'loaded'
  }

  /** Folds or unfolds a section that has rows. */
  function shouqi(leibie: Leibie) {
    sections.value = sections.value.map((one) =>
      one.leibie === leibie && one.cancelBook.length ? { ...one, isClose: !one.isClose } : one,
    )
  }

  return { sections, state, scData, getCancelData, shouqi }
}
