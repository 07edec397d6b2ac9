import { computed, ref, shallowRef } from 'vue'
import { latest } from '@/foundation/async/latest'
import { useAction } from '@/foundation/async/useAction'
import { getData, missingLogin, success, type Rows } from '@/foundation/request'
import { rowsOf } from '@/foundation/request/rowsOf'
import { store } from '@/foundation/store'
import { showToast } from '@/runtime/overlays'
import { onShow, onUnload, openPage, usePage } from '@/runtime/pages'
import {
  addFollow,
  followStates,
  removeFollow,
  signedInUserId,
  type FollowUser,
} from '@/foundation/records/followUser'
import { useLeaving } from '@/foundation/navigation/useLeaving'
import { queryUserIndexSetting, type UserIndexSetting } from '@/foundation/records/userIndexSetting'
import { queryOther, type PublicProfile } from '@/foundation/records/publicProfile'

/** Whose profile this is, what they show of themselves, and how the user stands to them. */
export function useReader() {
  const { query } = usePage()
  const leave = useLeaving()
  if (query.from !== undefined && query.inviterShareBookNo)
    store.setValue('inviterShareBookNo', query.inviterShareBookNo)
  /** 1: opened from a link, or from the poster's code, which names the reader in `scene`. */
  const scene = query.from !== undefined || query.scene ? 1 : 0

  const ownId = ref(signedInUserId())
  const userId = computed(() => query.userId || query.scene || ownId.value)
  const isOwner = computed(() => !!ownId.value && userId.value === ownId.value)

  const profile = shallowRef<PublicProfile>()
  const setting = shallowRef<UserIndexSetting>()
  const followStatus = ref<number>()
  /** The server shows no reader to somebody who is not logged in. */
  const unknownToServer = ref(false)
  const failed = ref(false)
  const userInfo = computed(() => profile.value && { ...profile.value, ...setting.value })

  const newest = latest()
  const newestFollow = latest()
  onUnload(newest.drop)

  async function load() {
    failed.value = false
    const answer = await newest(queryOther(userId.value).then((reply) => ({ reply })))
    if (!answer) return
    const { reply } = answer
    if (reply.resultCode === missingLogin.resultCode) {
      unknownToServer.value = true
      profile.value = {}
      setting.value = followStatus.value = undefined
    } else if (!success(reply)) {
      failed.value = true
      showToast(reply.resultDes || '网络异常，请重试', { duration: 2000 })
    } else if (!reply.data) {
      failed.value = true
      showToast('用户已注销')
      await leave()
    } else {
      unknownToServer.value = false
      profile.value = reply.data
      await Promise.all([loadSetting(), checkFollow()])
    }
  }

  async function loadSetting() {
    const answer = await newest(queryUserIndexSetting(userId.value).then((record) => ({ record })))
    if (answer?.record) setting.value = answer.record
    else if (answer) failed.value = true
  }

  async function checkFollow() {
    const asked = { beFollowUserId: userId.value }
    const rows = rowsOf(
      await newestFollow(getData<Rows<FollowUser>>('/client/userFollow/queryFollowUser', asked)),
    )
    if (!rows) return
    followStatus.value = Number(rows[0]?.followStatus) || 0
    void refreshCounts()
  }

  async function refreshCounts() {
    const counts = (await newestFollow(queryOther(userId.value)))?.data
    if (counts) profile.value = { ...profile.value, follow: counts.follow, fans: counts.fans }
  }

  const setFollowing = useAction(async (follows: boolean) => {
    if (!(await (follows ? addFollow : removeFollow)(userId.value))) return
    // Holds even when the check that follows gets no answer.
    followStatus.value = follows ? followStates.following : followStates.none
    await checkFollow()
  })

  /** The profile is loaded when the page shows next. */
  let shuaxin = true
  onShow(() => {
    const stale = shuaxin || store.firstType || ownId.value !== signedInUserId()
    shuaxin = false
    ownId.value = signedInUserId()
    store.setValue('firstType', '')
    if (stale) void load()
  })

  function customise() {
    shuaxin = true
    void openPage('/pagesmy/pages/other/customHome', { userId: userId.value })
  }

  function logIn() {
    shuaxin = true
    void openPage('/pages/index/login')
  }

  return {
    scene,
    userId,
    ownId,
    isOwner,
    userInfo,
    setting,
    followStatus,
    unknownToServer,
    failed,
    load,
    setFollowing,
    customise,
    logIn,
  }
}

export type Reader = ReturnType<typeof useReader>
