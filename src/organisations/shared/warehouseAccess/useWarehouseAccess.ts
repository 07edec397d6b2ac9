import { isMembersOnly } from '@/foundation/records/bookWarehouse'
import { refreshProfile } from '@/foundation/records/user'
import { isRefused, success } from '@/foundation/request'
import { store } from '@/foundation/store'
import { getStorage, setStorage } from '@/phone/storage'
import { openPanel, showModal, showToast } from '@/runtime/overlays'
import { openPage, topPage, usePage } from '@/runtime/pages'
import { findPavilion } from '@/foundation/records/pavilions'
import { replyOf } from '../../directRequest'
import JoinPanel from '../../join/joinPanel.vue'
import { useJoinForm } from '../../join/useJoinForm'
import { isWaiting, joinWay, knownWay, type WarehouseAccess } from './warehouseAccess'
import { accessState, openWarehouseJoin } from './warehouseAccessClient'

/** The fields of a pavilion that the membership check reads. */
export interface GatedPavilion {
  warehouseCode: string
  warehouseType?: string | number | null
  ownerId?: string | null
}

interface Options {
  /** Called after the reader has joined. */
  onJoined?: () => unknown
  /** Joins by phone only; where a pavilion wants an e-mail address its home takes over. */
  phoneOnly?: boolean
  /** On the pavilion's own home: an unknown way of joining opens nothing, and the profile is not read again. */
  atHome?: boolean
}

/** Checks whether the reader may borrow in a members-only pavilion, and starts the join flow if not. */
export function useWarehouseAccess({ onJoined, phoneOnly = false, atHome = false }: Options = {}) {
  const page = usePage()
  const form = useJoinForm({ plainRemark: phoneOnly })
  let joining = false

  /** Undefined after a failure, which is toasted here. */
  async function told(state: Promise<WarehouseAccess>): Promise<WarehouseAccess | undefined> {
    try {
      return await state
    } catch (error) {
      showToast((error as Error).message)
    }
  }

  /** Whether the reader may borrow in a pavilion, waits for an answer or has to apply; see `useBorrowGate`. */
  async function isJoinOrganization(
    pavilion: GatedPavilion,
    onlyWarns: boolean,
  ): Promise<'noNeedApply' | 'alreadyApply' | 'needApply'> {
    if (!isMembersOnly(pavilion)) return 'noNeedApply'
    const state = accessState(pavilion.warehouseCode)
    if (onlyWarns && (await isUntold(state))) return 'noNeedApply'
    const access = await told(state)
    if (access?.canBorrow) return 'noNeedApply'
    return access && isWaiting(access) ? 'alreadyApply' : 'needApply'
  }

  /** Offers to join the pavilion. */
  async function showApplyOrganization(pavilion: GatedPavilion) {
    if (await showModal({ title: '提示', content: '请加入书阁后借阅！' })) await join(pavilion)
  }

  /**
   * Asks the server anew: true when the reader may borrow there, else leads to the way in that the pavilion offers.
   * `prompt` is asked first where that way is another page.
   */
  async function join(pavilion: GatedPavilion, prompt = ''): Promise<boolean> {
    if (joining) return false
    joining = true
    try {
      const access = await told(accessState(pavilion.warehouseCode))
      if (access?.canBorrow) return true
      // No dialog if the user has left the page meanwhile.
      if (access && topPage() === page) await offer(pavilion, access, prompt)
      return false
    } finally {
      joining = false
    }
  }

  async function offer(pavilion: GatedPavilion, access: WarehouseAccess, prompt: string) {
    const { warehouseCode } = pavilion
    const next = joinWay(access)
    if ('refusal' in next) return showToast(next.refusal)
    if (next.way === 'review') {
      if (!prompt || (await showModal({ title: '提示', content: prompt }))) await openReview(pavilion)
      return
    }
    if (next.way === 'email' && phoneOnly) return openWarehouseJoin(warehouseCode, pavilion.ownerId)
    if (atHome && !knownWay(access.settings)) return
    const mobile = store.userMessage.mobile || getStorage('userMessage')?.mobile || ''
    form.begin(warehouseCode, access.settings ?? {}, next.way, mobile)
    if (!(await openPanel<boolean>(JoinPanel, { form }))) return
    showToast(next.way === 'email' ? '通过认证，成功加入' : '已登记')
    if (!atHome) await keepProfile()
    await onJoined?.()
  }

  /** The organisation's page, where the application is written. */
  async function openReview({ warehouseCode, ownerId }: GatedPavilion) {
    const id = ownerId || (await findPavilion(warehouseCode))?.ownerId
    if (id) await openPage('/pagesmy/pages/other/newOrganizationHome', { shenqin: true, id, warehouseCode })
  }

  return { isJoinOrganization, showApplyOrganization, join }
}

/** The server refuses to tell the state, or answers without one. */
async function isUntold(state: Promise<WarehouseAccess>) {
  const reply = await replyOf(state)
  return isRefused(reply) || (success(reply) && reply.data?.canBorrow == null && !isWaiting(reply.data ?? {}))
}

/** A registration may have changed the account's number. */
async function keepProfile() {
  const profile = await refreshProfile()
  if (!profile) return
  const { userName, mobile, userImage } = profile
  setStorage('userMessage', { ...getStorage('userMessage'), nickName: userName ?? '', mobile, userImage })
}
