import { computed, ref, shallowRef } from 'vue'
import { latest } from '@/foundation/async/latest'
import { useAction } from '@/foundation/async/useAction'
import { useLeaving } from '@/foundation/navigation/useLeaving'
import { getData, isAnswered, isLost, needsLogin, post, success } from '@/foundation/request'
import { ownShareBookNo } from '@/foundation/share/shareCode'
import { store } from '@/foundation/store'
import { getStorage, setStorage } from '@/phone/storage'
import { showModal, showToast } from '@/runtime/overlays'
import { addressOf, onShareAppMessage, onShow, usePage, type ShareContent } from '@/runtime/pages'
import { isForCircle, isRejected, type Post } from '@/shell/cards/knowledgeCards'
import { useHandBack } from '@/shell/cards/useKnowRefresh'
import { withPictures } from '../postRows'
import { pathWith, postKinds, readEntry, type DetailType } from './postKinds'

/** What the frame of a detail page reads of any post. */
export interface ReadPost extends Omit<Post, 'browseNum'> {
  privacyStatus?: number | string
  privacyScope?: string
  like?: boolean
  likesNum?: number
  browseNum?: number
  /** It was deleted on this page. */
  delete?: true
}

/**
 * The post of a detail page: loaded on every show, liked, deleted, and handed back to the list that opened it.
 * `shareAs` gives a chat share its own title or picture.
 */
export function usePostDetail<Shown extends ReadPost>(
  type: DetailType,
  shareAs?: (shown: Shown) => ShareContent | Promise<ShareContent>,
) {
  const kind = postKinds[type]
  const page = usePage()
  const { query } = page
  const { id, scene } = readEntry(kind, query)
  if (query.inviterShareBookNo) store.setValue('inviterShareBookNo', query.inviterShareBookNo)

  const condata = shallowRef<Shown>()
  /** Why no post is shown: the server's words, or empty when it didn't answer. */
  const failure = ref<string>()
  const userId = ref<string>()
  /** In the post's organisation: 1 super administrator, 2 administrator, 3 member. */
  const userLevel = ref<number>()

  const isAuthor = computed(() => !!userId.value && condata.value?.userId === userId.value)
  const isAdministrator = computed(() => userLevel.value === 1 || userLevel.value === 2)
  const mayDelete = computed(() => isAuthor.value || isAdministrator.value)
  const rejection = computed(() => (isRejected(condata.value) && condata.value?.rejectionReason) || '')

  const newest = latest()

  async function begin() {
    if (condata.value?.delete) return
    if (!condata.value) failure.value = undefined
    const answer = await newest(getData<Shown>(kind.detail, { id }, true).then((reply) => ({ reply })))
    if (!answer) return
    const { reply } = answer
    // What is being read stays when the network or the login fails, but not when the server no longer gives it.
    if (condata.value && !isAnswered(reply)) return
    if (!success(reply)) return void (failure.value = isLost(reply) ? '' : (reply.resultDes ?? ''))
    if (!reply.data) return void (failure.value = '内容不存在或已删除')
    failure.value = undefined
    condata.value = withPictures(reply.data, type)
    if (kind.discussion) await getUserOrganizeLevel(reply.data)
  }

  async function getUserOrganizeLevel(shown: Shown) {
    if (!isForCircle(shown) || !shown.privacyScope) return void (userLevel.value = undefined)
    const reply = await getData<{ userLevel?: number | string }>(
      '/client/userOrganizeMember/queryUserOrganizeLevel',
      { organizeId: shown.privacyScope },
      // The stored organisation would otherwise replace the post's own.
      'organizeNo',
    )
    if (success(reply)) userLevel.value = Number(reply.data?.userLevel) || undefined
  }

  function change(fields: Partial<ReadPost>) {
    // A load that began before the change would undo it.
    newest.drop()
    condata.value = { ...condata.value!, ...fields }
  }

  const toggleLike = useAction(async () => {
    const { like, likesNum } = condata.value!
    const reply = await post(pathWith(kind.discussion![like ? 'unlike' : 'like'], id), {}, 'wutip')
    if (success(reply))
      change({ like: !like, likesNum: Math.max(0, (Number(likesNum) || 0) + (like ? -1 : 1)) })
    else if (!needsLogin(reply)) showToast(reply.resultDes || '操作失败', { duration: 2000 })
  })

  const leave = useLeaving()

  const remove = useAction(async () => {
    if (!(await showModal(kind.question))) return
    if (!success(await post(pathWith(kind.delete, id), type === 'clock' ? {} : { ids: id }))) return
    change({ delete: true })
    if (kind.discussion) setStorage('refreshWaterfall', 1)
    showToast(kind.deletedText ?? '操作成功')
    await leave(kind.leaveAfter ?? 1000)
  })

  onShow(() => {
    // A visitor may have logged in since.
    userId.value = getStorage('userId')
    return begin()
  })
  useHandBack(() => condata.value && { ...(condata.value as ReadPost) }, type)
  onShareAppMessage(async () => ({
    title: 'Pagora',
    path: addressOf(kind.route, {
      from: 'share',
      [kind.idNames[0]]: id,
      inviterShareBookNo: ownShareBookNo(),
    }),
    ...(condata.value && (await shareAs?.(condata.value))),
  }))

  return {
    type,
    kind,
    id,
    scene,
    condata,
    failure,
    isAuthor,
    mayDelete,
    rejection,
    begin,
    toggleLike,
    remove,
  }
}

export type PostDetail<Shown extends ReadPost = ReadPost> = ReturnType<typeof usePostDetail<Shown>>
