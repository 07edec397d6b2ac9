import { createPinia, defineStore } from 'pinia'
import type { PosterStyle } from '@/knowledge/shared/bookNote'
import type { CheckRecord, ProblemRecord } from '@/management/shared/returnCheck'
import type { JoinApply } from '@/partners/shared/bookWarehouseJoinApply'
import type { systemInfo } from '@/phone/system'
import type { City, Position } from './place/region'
import { settings } from './settings'
import type { JoinedTask, LoginRecord, RegistrationCoupon, UserHome } from './records/user'

/** The discount of a copy's condition grade. */
export interface FinenessDiscount {
  id: string | number
  name: string
  disCount: number
}

/** A free-centre task that the user is about to fulfil by publishing something. */
interface PendingTask {
  prizeId: string
  taskType: string | number
}

/** A knowledge item that a list hands to its detail page and takes back changed. */
export type KnowledgeRow = Record<string, unknown> & { id?: string }

const state = () => ({
  // Device and display
  navHeight: { titleBarHeight: 0, statusBarHeight: 0 },
  systemHeight: 0,
  systemWeight: 0,
  isPhone: 0 as 0 | 1,
  appmsg: undefined as ReturnType<typeof systemInfo> | undefined,
  weixinInstall: true,
  imgUrl: settings.api,
  loading: false,

  // Sign-in and account
  loginStatus: false,
  userInfo: {} as LoginRecord,
  userMessage: {} as UserHome,
  couponInfoResult: undefined as RegistrationCoupon | undefined,
  userJoinActivity: undefined as JoinedTask | undefined,
  readingBenefitWelcome: null as { activityId: string } | null,
  inviterShareBookNo: '',
  freeid: '',
  sceneCode: '',
  inviterUserId: '',
  AppfilePathf: '',
  fenxianwx: false,

  // Region, position and server values
  cityName: { id: -1, name: '' } as City,
  userPosition: { latitude: '', longitude: '' } as Position,
  quyu: '',
  brOrderMonthDayRentDiscount: 1,
  zhekouvalue: [] as FinenessDiscount[],

  // Shell state and hand-overs between pages
  indexPage: 0,
  shugewuyu: [1] as unknown[],
  bookBasketfrom: 0 as 0 | 1,
  activeStatus: 0,
  selementXP: 0 as 0 | 1,
  verdoscope: 0 as 0 | 1,
  kaisuoV2: false,
  payWechatId: '',
  knowRefresh: undefined as KnowledgeRow | undefined,
  knowRefresh2: undefined as KnowledgeRow | undefined,
  firstType: '',
  bookReviewShuDan: [] as Record<string, unknown>[],
  shuizhaimsg: { background: 'white', color: 'black', chooseIndex: 0, toumin: 100 } as PosterStyle,
  freezhis: undefined as PendingTask | undefined,
  jointlyOrganizate: undefined as Record<string, unknown> | undefined,
  jointlyData: undefined as JoinApply | undefined,
  organizationMemberRun: [] as string[],
  returnHeyan2: [] as ProblemRecord[],
  returnHeyanbook: [] as CheckRecord[],

  share: { total: { myShareBookNo: 0, shareOrderNo: 0, myBookShareTimes: 0 }, submitStatus: false },
  borrow: { settlementStatus: false },
  my: { parameter: { has: false, data: {} as Record<string, string> } },
})

export type StoreState = ReturnType<typeof state>

export const pinia = createPinia()

const useStore = defineStore('app', {
  state,
  getters: {
    /** Where content below a page's own top bar begins, in pixels. */
    getNavHeight: ({ navHeight }) => navHeight.titleBarHeight + navHeight.statusBarHeight,
    getSystemHeight: ({ systemHeight, navHeight }) =>
      systemHeight - navHeight.titleBarHeight - navHeight.statusBarHeight,
  },
  actions: {
    showLoading(on: boolean) {
      this.loading = on
    },
    setIndexPage(tab: number) {
      this.indexPage = tab
    },
    SET_SHARE_Total(total: StoreState['share']['total']) {
      this.share.total = total
    },
    SET_SHARE_SUBMITSTATUS(status: boolean) {
      this.share.submitStatus = status
    },
    SET_BORROW_STATUS({ key, status }: { key: keyof StoreState['borrow']; status: boolean }) {
      this.borrow[key] = status
    },
    SET_SHARE_PARAMETER(parameter: StoreState['my']['parameter']) {
      this.my.parameter = parameter
    },
  },
})

/** App-wide state, in memory only. */
export const store = Object.assign(useStore(pinia), {
  setValue<K extends keyof StoreState>(name: K, value: StoreState[K]) {
    ;(store.$state as StoreState)[name] = value
  },
})
