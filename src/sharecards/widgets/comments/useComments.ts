import { ref, shallowRef, watch } from 'vue'
import { latest } from '@/foundation/async/latest'
import { requireLogin } from '@/foundation/navigation/openLoggedIn'
import { hideLoading, showLoading, showModal, showToast } from '@/runtime/overlays'
import { commentLevel, type CommentLevel, type CommentRow } from './commentLevel'
import { addComment, deleteComment, queryCount, type Target, type UserComment } from './userComment'

export interface CommentsLoaded {
  list: UserComment[]
  total: number
  targetType: string
  bizId: string
}

interface Listeners {
  loaded(state: CommentsLoaded): void
  submitted(row: CommentRow): void
}

/** The comments on a target, with writing, answering and deleting. Another target starts afresh. */
export function useComments(wanted: () => Target | undefined, { loaded, submitted }: Listeners) {
  const roots = shallowRef<CommentLevel>()
  const totalCount = ref(0)
  const inputText = ref('')
  const submitting = ref(false)
  const replyTarget = shallowRef<CommentRow>()
  const newestCount = latest()
  const deleting = new Set<CommentRow>()
  let target: Target

  function initComments(next: Target) {
    target = next
    roots.value = commentLevel(target)
    totalCount.value = 0
    inputText.value = ''
    submitting.value = false
    replyTarget.value = undefined
    load()
  }

  function load() {
    void fetchComments()
    void fetchCount()
  }

  function report() {
    const list = roots.value!.rows.value.map(({ record }) => record)
    loaded({ list, total: totalCount.value, targetType: target.targetType, bizId: target.targetId })
  }

  async function fetchComments() {
    const level = roots.value!
    if (level.busy.value) return
    await level.loadMore()
    if (level === roots.value && level.state.value !== 'failed') report()
  }

  async function fetchCount() {
    const count = await newestCount(queryCount(target))
    if (count === undefined) return
    totalCount.value = count
    report()
  }

  function startReply(row: CommentRow) {
    if (row.answers?.link) replyTarget.value = row
    else showToast('评论数据异常')
    return replyTarget.value === row
  }

  async function submitComment() {
    const content = inputText.value.trim()
    if (!content || submitting.value) return
    if (!requireLogin()) return
    const [asked, answered] = [target, replyTarget.value]
    const level = answered?.answers ?? roots.value!
    submitting.value = true
    showLoading('发送中')
    const record = await addComment(target, content, level.link)
    hideLoading()
    if (asked !== target) return
    submitting.value = false
    if (!record) return
    const row = level.add({ ...record, replyUserName: record.replyUserName || answered?.record.userName })
    if (answered) answered.level.shown.value = true
    totalCount.value++
    inputText.value = ''
    replyTarget.value = undefined
    submitted(row)
  }

  async function remove(row: CommentRow) {
    const { id } = row.record
    if (!id || deleting.has(row)) return
    deleting.add(row)
    const gone = (await showModal({ title: '提示', content: '确认删除该评论?' })) && (await deleteComment(id))
    deleting.delete(row)
    if (!gone) return
    row.level.remove(row)
    const answered = replyTarget.value
    if (answered === row || answered?.root === row.record) replyTarget.value = undefined
    void fetchCount()
    showToast('删除成功')
  }

  watch(
    wanted,
    (next) => {
      if (next && (next.targetId !== target?.targetId || next.targetType !== target.targetType))
        initComments(next)
    },
    { immediate: true },
  )

  return {
    roots,
    totalCount,
    inputText,
    submitting,
    replyTarget,
    load,
    fetchComments,
    startReply,
    submitComment,
    remove,
  }
}
