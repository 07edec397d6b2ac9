import { computed, ref, shallowRef } from 'vue'
import { momentOf } from '@/foundation/format/dates'
import { fixed } from '@/foundation/money'
import { isSet, type Sparse } from '@/foundation/records/sparse'
import { getData, success } from '@/foundation/request'
import { rowsOf } from '@/foundation/request/rowsOf'
import { store } from '@/foundation/store'
import { setStorage } from '@/phone/storage'
import { every, onShow, usePage } from '@/runtime/pages'
import {
  activityStatus,
  isFamily,
  localStatus,
  readActivity,
  type ActivityWarehouse,
} from '../shared/activity'
import {
  confirmBy,
  isRegistrationIn,
  signInIs,
  type ActivityRegistration,
} from '../shared/activityRegistration'
import { isPaid, registrationTypeOf } from '../signUp/signForm'
import { currentOf, ownRegistrations, previewFee } from '../signUp/signUpRequests'
import { countdownText, stanceOf } from './stance'
import { useCodeScene } from './useCodeScene'

type WaitListStats = Sparse<{ waitListCount: number; currentUserRank: number }>

/** An activity with its registrants and the viewer's registration, read at every show and kept up with the clock. */
export function useActivityDetail() {
  const { query } = usePage()
  const code = useCodeScene(query.scene)
  const id = computed(() => code.params.value?.activityId ?? query.id ?? '')
  const inviterUserId = computed(() => code.params.value?.inviterUserId ?? query.inviterUserId ?? '')

  if (query.inviterUserId || query.scene) {
    setStorage('newUserSource', 2)
    setStorage('newUserPage', '/pagesActivity/pages/activeDetail')
    if (query.inviterUserId) setStorage('newUserActivityId', id.value)
  }

  const activeInfo = shallowRef<ActivityWarehouse>()
  const failed = ref(false)
  const alreadySignList = shallowRef<ActivityRegistration[]>([])
  const waitList = shallowRef<WaitListStats>({})
  const ownList = shallowRef<ActivityRegistration[]>([])
  /** Whether the three above have been read; the footer can't be chosen before. */
  const people = ref<'loading' | 'read' | 'failed'>('loading')
  const orderFee = ref('')
  const now = ref(Date.now())

  const deadline = computed(() => momentOf(activeInfo.value?.registrationDeadline))
  const status = computed(() => localStatus(activeInfo.value ?? {}, now.value))
  const own = computed(() => currentOf(ownList.value, now.value))
  const signStatus = computed(() => Number(own.value?.registrationStatus) || null)
  const full = computed(() => {
    const most = activeInfo.value?.maxRegistrationCount
    return isSet(most) && Number(most) <= alreadySignList.value.length
  })
  const stance = computed(() =>
    stanceOf({
      status: status.value,
      registrationForm: Number(activeInfo.value?.registrationForm),
      full: full.value,
      signStatus: signStatus.value,
      signedIn: signInIs(own.value, 'done'),
    }),
  )
  const remainingTime = computed(() => countdownText(deadline.value - now.value))
  const confirmTime = computed(() => countdownText(own.value ? confirmBy(own.value) - now.value : 0))

  let run = 0

  async function getActiveDetail() {
    const mine = ++run
    failed.value = false
    const activityId = id.value
    const activity = await readActivity(activityId)
    if (mine !== run) return false
    failed.value = !activity
    if (!activity) {
      // This load has replaced one that was still reading the people.
      if (activeInfo.value && people.value === 'loading') people.value = 'failed'
      return false
    }
    now.value = Date.now()
    activeInfo.value = activity

    const [holders, stats, registrations] = await Promise.all([
      getData<ActivityRegistration[]>('/client/activityRegistration/query', {
        activityId,
        registrationStatusArr: '1,3',
      }).then(rowsOf),
      getData<WaitListStats>('/client/activityRegistration/getWaitListStats', { activityId }),
      ownRegistrations(activityId),
    ])
    if (mine !== run) return false
    if (holders)
      alreadySignList.value = holders.filter((row) => isRegistrationIn(row, 'registered', 'promoted'))
    if (success(stats)) waitList.value = stats.data ?? {}
    if (registrations || !store.loginStatus) ownList.value = registrations ?? []
    // A visitor is refused the reads that need a login.
    people.value = (holders && registrations) || !store.loginStatus ? 'read' : 'failed'
    if (registrations && !own.value && status.value === activityStatus.open && isPaid(activity))
      void addFeeCalculate(activity, mine)
    return true
  }

  async function addFeeCalculate(activity: ActivityWarehouse, mine: number) {
    const reply = await previewFee({
      activityId: activity.id,
      registrationType: registrationTypeOf(full.value),
      ...(isFamily(activity)
        ? { registrationGroupCount: 2, adultCount: 1, childCount: 0 }
        : { registrationGroupCount: 1 }),
    })
    if (mine !== run) return
    const fee = success(reply) ? reply.data?.buyActualFee : undefined
    orderFee.value = isSet(fee) ? fixed(fee) : ''
  }

  async function load() {
    if (query.scene) {
      const params = await code.lookUp()
      if (params) setStorage('newUserActivityId', params.activityId)
      if (!code.params.value) return false
    }
    return getActiveDetail()
  }
  onShow(load)

  every(1000, () => {
    const phase = () => `${status.value} ${signStatus.value}`
    const before = phase()
    now.value = Date.now()
    // A countdown has run out.
    if (phase() !== before) void getActiveDetail()
  })

  return {
    inviterUserId,
    activeInfo,
    emptyStatus: code.emptyStatus,
    failed: computed(() => failed.value || code.failed.value),
    people,
    alreadySignList,
    waitList,
    own,
    status,
    full,
    stance,
    orderFee,
    remainingTime,
    confirmTime,
    load,
    getActiveDetail,
  }
}

export type ActivityDetail = ReturnType<typeof useActivityDetail>
