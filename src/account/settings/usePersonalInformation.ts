import { ref } from 'vue'
import { plainRefusals as refusals } from '@/foundation/device/pickPictures'
import { latest } from '@/foundation/async/latest'
import { useAction } from '@/foundation/async/useAction'
import { underway } from '@/foundation/async/underway'
import { getData, isRefused, post, postJson, success } from '@/foundation/request'
import { store } from '@/foundation/store'
import { wechatSignIn } from '@/phone/signIn'
import { getStorage } from '@/phone/storage'
import { showModal, showToast } from '@/runtime/overlays'
import { onShow } from '@/runtime/pages'
import { forgetUser, showMeTabAnew } from '@/foundation/login/forgetUser'
import { forThisUser } from '@/foundation/login/forThisUser'
import { patchLoginRecord, queryOwnProfile, queryVipType, recordFrom, type OwnProfile } from '../ownProfile'
import { uploadPicture } from '../uploadPicture'

const update = '/client/userHome/updateUserInfo'
const done = { icon: 'success', duration: 2000 } as const

const pointRules = {
  scEPBorrowOneBookScore: '借阅一本书：',
  scEPShareBookBorrowedOnceScore: '共享书被借阅一次：',
  scEPDonateOneBookScore: '捐赠一本书：',
}
const ruleRows = (values?: Record<string, string | null> | null) =>
  Object.entries(pointRules).map(([name, title]) => ({ title, count: `${values?.[name] ?? '--'}kg` }))

export function usePersonalInformation() {
  const userdata = ref<OwnProfile>()
  const failed = ref(false)
  const content = ref(ruleRows())
  const isBindWechat = ref(!!getStorage('userMessage')?.wechatId)
  const newest = latest()

  async function read() {
    const profile = await forThisUser(queryOwnProfile())
    if (!profile || profile === 'visitor') return {}
    return { profile: { ...profile, vipType: (await queryVipType(profile)) ?? userdata.value?.vipType } }
  }

  async function load() {
    failed.value = false
    const answer = await newest(forThisUser(read()))
    if (!answer) return
    failed.value = !answer.profile
    if (!answer.profile) return
    patchLoginRecord(recordFrom(answer.profile))
    userdata.value = answer.profile
  }

  async function loadRules() {
    // The reply holds the environmental points too, although other names are asked for.
    const reply = await getData<Record<string, string | null>>('/client/parameter/query', {
      additionalProp1: 'scRShareOneBookScore',
      additionalProp2: 'scRShareBookBorrowedOnceScore',
      additionalProp3: 'scRDonateOneBookScore',
    })
    if (success(reply)) content.value = ruleRows(reply.data)
  }

  onShow(() => Promise.all([load(), loadRules()]))

  const changePortrait = useAction(async () => {
    const userImage = await uploadPicture('suo', { refusals })
    if (!userImage || !success(await postJson(update, { userImage }))) return
    showToast('修改成功', done)
    await load()
  })

  const bindWechat = useAction(async () => {
    const question = {
      title: '提示',
      content: '确定绑定微信?',
      cancelText: '暂不绑定',
      confirmText: '确定绑定',
    }
    if (isBindWechat.value || !(await showModal(question))) return
    const answer = await wechatSignIn()
    if (!('code' in answer)) return
    if (!success(await postJson(update, { userId: getStorage('userId') ?? '', code: answer.code }))) return
    patchLoginRecord({ wechatId: answer.code })
    isBindWechat.value = true
    showToast('绑定成功', done)
  })

  const logOut = useAction(async () => {
    if (!store.loginStatus) return showToast('您还未登录', { duration: 2000 })
    if (!(await showModal({ title: '提示', content: '确定退出登录?' }))) return
    const name = userdata.value?.userName ?? store.userInfo.nickName
    const reply = await underway(post('/client/loginOut', { name }, 'wutip'))
    // Neither a missing network nor a session that has already ended keeps the user logged in.
    if (isRefused(reply)) return showToast(reply.resultDes || '退出失败，请重试', { duration: 2000 })
    forgetUser()
    await showMeTabAnew()
  })

  return { userdata, failed, content, isBindWechat, load, changePortrait, bindWechat, logOut }
}
