import { computed, ref } from 'vue'
import { useAction } from '@/foundation/async/useAction'
import { underway } from '@/foundation/async/underway'
import { useRecord } from '@/foundation/async/useRecord'
import { momentOf } from '@/foundation/format/dates'
import { fixed } from '@/foundation/money'
import { openSettlement, type SettlementRow } from '@/foundation/records/settlementHandOver'
import { isSet, type Sparse } from '@/foundation/records/sparse'
import { getData, success, type Rows } from '@/foundation/request'
import { rowsOf } from '@/foundation/request/rowsOf'
import { getStorage } from '@/phone/storage'
import { showModal, showToast } from '@/runtime/overlays'
import { every, onShareAppMessage, onUnload, openPage, topPage, usePage } from '@/runtime/pages'
import { useLocalFile } from '@/sharecards/kit/useLocalFile'
import { groupTimeLeft } from '@/shell/cards/groupActivity'
import { onShowLoggedIn } from '../entry'
import { drawGroupPoster } from '../shared/groupPoster'
import { groupShareContent, shareGroup } from '../shared/groupShare'
import {
  groupPhase,
  threeTiers,
  type GroupActivityPrice,
  type GroupDetail,
  type GroupPhase,
} from './groupProgress'

type Participant = Sparse<{ userId: string; userName: string; userImage: string }>

const path = '/client/groupActivity'

/** One group buy: what is known of it, its countdown, and what the reader can do. */
export function useGroupBuy(id = '') {
  const page = usePage()
  const detail = useRecord(
    async () => (await getData<GroupDetail>(`${path}/detail`, { id })).data ?? undefined,
  )
  const books = useRecord(async () =>
    rowsOf(await getData<SettlementRow[]>(`${path}/getGroupActivityItem`, { id })),
  )
  const tiers = useRecord(async () => {
    const rows = rowsOf(
      await getData<GroupActivityPrice[]>('/client/groupActivityPrice/query', { groupId: id }),
    )
    return rows && threeTiers(rows)
  })
  const participants = useRecord(async () => {
    const pageSize = Number(tiers.record.value?.[2]?.minCount) || 10
    return rowsOf(
      await getData<Rows<Participant>>(`${path}/getGroupActivityOrder`, { id, pageNum: 1, pageSize }),
    )
  })
  const joined = useRecord(async () => {
    const reply = await getData<number | string>(`${path}/getGroupActivityOrderAmount`, { id })
    return success(reply) ? Number(reply.data) || 0 : undefined
  })

  const group = detail.record
  const now = ref(Date.now())
  const phase = computed<GroupPhase | undefined>(
    (before) => (group.value && groupPhase(group.value)) ?? before,
  )
  const timeLeft = computed(() => groupTimeLeft(group.value?.groupEndTime, now.value))
  const isOver = computed(() => !(momentOf(group.value?.groupEndTime) - now.value >= 1000))

  /** Who takes part is on its way for the first time; without tiers it is never asked for. */
  const isCounting = computed(
    () =>
      phase.value === 'running' &&
      !tiers.failed.value &&
      [joined, participants].some(({ record, loading }) => loading.value && !isSet(record.value)),
  )

  let peopleRead: Promise<unknown> | undefined
  async function loadPeople() {
    if (await tiers.load()) await Promise.all([participants.load(), joined.load()])
  }

  function load() {
    now.value = Date.now()
    void books.load()
    void detail.load()
    return (peopleRead = loadPeople())
  }

  /** The end causes one reload for each show, however long the server takes to settle the group. */
  let reload: ReturnType<typeof setTimeout> | undefined
  function forgetReload() {
    clearTimeout(reload)
    reload = undefined
  }
  every(1000, () => {
    now.value = Date.now()
    if (phase.value === 'running' && isOver.value) reload ??= setTimeout(load, 1000)
  })
  onShowLoggedIn(() => {
    forgetReload()
    return load()
  })
  onUnload(forgetReload)

  async function mayJoin() {
    // Who comes back from paying is among the participants only when they have been read again.
    await underway(Promise.resolve(peopleRead))
    const isOwn = ({ userId }: Participant) =>
      isSet(userId) && String(userId) === String(getStorage('userId'))
    const hasJoined = participants.record.value?.some(isOwn)
    return !hasJoined || showModal({ title: '提示', content: '您已参加此团，是否再买一份？' })
  }

  const cantuan = useAction(async () => {
    const bookList = books.record.value?.map((book) => ({ ...book, amount: 1 }))
    if (!bookList?.length || !(await mayJoin()) || topPage() !== page) return
    await openSettlement({
      bookList,
      day: 7,
      booktype: 4,
      groupId: id,
      groupName: group.value?.groupName ?? '',
    })
  })

  const openBook = useAction(async ({ newBookId }: SettlementRow) => {
    // Asked without an id, the catalogue would answer with any book.
    const found = newBookId
      ? rowsOf(
          await getData<Rows<{ categoryId: string }>>('/client/newBookCategory/query', { id: newBookId }),
        )
      : []
    if (found?.[0]) await openPage('/pageshome/pages/bookDetails', { id: found[0].categoryId, booktype: 1 })
    else if (found) showToast('暂无图书')
  })

  function shared() {
    const { groupName, minGroupPrice } = group.value ?? {}
    return {
      groupId: id,
      groupName: groupName ?? '',
      minGroupPrice: isSet(minGroupPrice) ? fixed(minGroupPrice) : '',
    }
  }
  onShareAppMessage(() => groupShareContent(shared()))

  const posterImg = useLocalFile()
  const share = useAction(async () => {
    const covers = (books.record.value ?? (await books.load()))?.map(({ smallImgId }) => smallImgId ?? '')
    if (!covers) return
    posterImg.value ||= await drawGroupPoster(covers, shared().minGroupPrice).catch(() => '')
    await shareGroup(shared(), posterImg.value)
  })

  return {
    group,
    phase,
    failed: computed(() => detail.failed.value || !!group.value),
    timeLeft,
    isOver,
    tiers: tiers.record,
    joined: joined.record,
    participants: participants.record,
    isCounting,
    books: books.record,
    incomplete: computed(() =>
      [books, tiers, joined].some(({ record, failed }) => failed.value && record.value === undefined),
    ),
    load,
    cantuan,
    openBook,
    share,
  }
}
