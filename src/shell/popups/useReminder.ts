import { ref, shallowRef } from 'vue'
import { getData, success, type Rows } from '@/foundation/request'
import { rowsOf } from '@/foundation/request/rowsOf'
import { store } from '@/foundation/store'
import { getStorage, removeStorage, setStorage } from '@/phone/storage'
import { openPage } from '@/runtime/pages'
import { loanReminder, ownVerified, verifiedReminder, type Reminder, type VerifiedShare } from './reminder'

/** The once-per-launch reminder: overdue loan orders, or else share orders that have been verified. */
export function useReminder() {
  const modalshow = ref(false)
  const modulecon = shallowRef<Reminder>()
  let shares: VerifiedShare[] = []

  function remind(reminder: Reminder) {
    modulecon.value = reminder
    modalshow.value = true
  }

  async function strongRemind() {
    if (getStorage('isShowMsgg') !== '1' || !store.loginStatus) return
    removeStorage('isShowMsgg')
    const asked = { finished: 'overdue', pageFlag: 1 }
    const overdue = await getData<Rows<{ status: number }>>('/client/orderLoan/query', asked)
    if (!success(overdue)) return
    const reminder = loanReminder(rowsOf(overdue))
    if (reminder) return remind(reminder)

    const userId = getStorage('userId')
    if (!userId || !getStorage('token')) return
    const verified = await getData<VerifiedShare[]>('/client/bookShare/queryShareVerifySuccessRemind')
    if (String(getStorage('userId')) !== String(userId) || !getStorage('token')) return
    shares = ownVerified(rowsOf(verified), userId)
    if (shares.length) remind(verifiedReminder)
  }

  function modalBtn(button: 'cancel' | 'confirm') {
    if (button !== 'confirm') return
    if (modulecon.value !== verifiedReminder) return void openPage('/pagesmy/pages/other/borrowedList')
    if (shares.length === 1)
      return void openPage('/pagesshare/pages/shareDetails', { shareId: shares[0]!.id })
    setStorage('hehe', '3')
    void openPage('/pagesshare/pages/index')
  }

  return { modalshow, modulecon, strongRemind, modalBtn }
}
