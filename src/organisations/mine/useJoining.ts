import { ref, type Ref } from 'vue'
import { recordStep } from '@/foundation/async/recordStep'
import { useAction } from '@/foundation/async/useAction'
import { useLeaving } from '@/foundation/navigation/useLeaving'
import { queryUserHome } from '@/foundation/records/user'
import { getData, postJson, success } from '@/foundation/request'
import { store } from '@/foundation/store'
import { getStorage, setStorage } from '@/phone/storage'
import { openPanel, showModal, showToast } from '@/runtime/overlays'
import { topPage, usePage } from '@/runtime/pages'
import JoinPanel from '../join/joinPanel.vue'
import { useApplying } from '../join/useApplying'
import { useJoinForm } from '../join/useJoinForm'
import { querySetting } from '../manage/userOrganizeSetting'
import type { Relation } from '../shared/userOrganize'
import {
  joinWay,
  knownWay,
  relationTo,
  type AccessSettings,
  type JoinWay,
  type WarehouseAccess,
} from '../shared/warehouseAccess/warehouseAccess'

/**
 * Joining and quitting an organisation; with a `warehouseCode`, joining that pavilion under its own rules. `mayStillQuit`
 * reads the user's membership anew.
 */
export function useJoining(
  organizeId: string,
  warehouseCode: string,
  relation: Ref<Relation | undefined>,
  mayStillQuit: () => Promise<boolean | undefined>,
) {
  const page = usePage()
  const leave = useLeaving()
  const form = useJoinForm()
  const settings = ref<AccessSettings>({})
  const asksMessage = ref(false)

  async function pavilionWay() {
    const path = '/client/warehouseAccess/state'
    const reply = await getData<WarehouseAccess>(path, { warehouseCode }, 'organizeNo')
    if (!success(reply)) return
    const access = reply.data ?? {}
    relation.value = relationTo(access)
    if (access.canBorrow) return
    settings.value = access.settings ?? {}
    const next = joinWay(access)
    if ('way' in next) return next.way
    showToast(next.refusal)
  }

  /** Whether the organisation takes applications at all is left to the server's answer to one. */
  async function organizeWay(): Promise<JoinWay | undefined> {
    const setting = await querySetting(organizeId)
    if (!setting) return
    settings.value = setting
    return knownWay(setting) ?? 'email'
  }

  const join = useAction(async () => {
    const way = await (warehouseCode ? pavilionWay() : organizeWay())
    if (!way || topPage() !== page) return
    if (way === 'review') asksMessage.value = true
    else await verify(way)
  })

  async function verify(by: 'phone' | 'email') {
    const mobile = getStorage('userMessage')?.mobile || store.userMessage.mobile || ''
    if (warehouseCode) form.begin(warehouseCode, settings.value, by, mobile)
    else form.beginOrganize(organizeId, settings.value, by, mobile)
    if (!(await openPanel<boolean>(JoinPanel, { form }))) return
    if (by === 'email') await queryUserHome()
    else if (!warehouseCode && form.dialog.value === 'other')
      setStorage('userMessage', { ...getStorage('userMessage'), mobile: form.dataphone.value })
    if (by === 'email') showToast('通过认证，成功加入')
    else showToast('已登记', { duration: 1000 })
    await leave(800)
  }

  const apply = useApplying()
  const sendMessage = useAction((remark: string) =>
    apply(warehouseCode ? { remark, warehouseCode } : { remark, organizeId }, () => {
      relation.value = 'waiting'
      showToast('已申请')
      return leave(800)
    }),
  )

  const sendQuit = recordStep({
    send: () => postJson('/client/userOrganize/quitOrganize', { organizeId }),
    read: mayStillQuit,
    isDone: (mayQuit) => !mayQuit,
    done: () => leave(500),
  })
  const quit = useAction(
    async () =>
      (await showModal({ title: '退出组织', content: '退出组织后将无法享受组织内权益' })) && sendQuit(),
  )

  return { settings, asksMessage, join, sendMessage, quit }
}
