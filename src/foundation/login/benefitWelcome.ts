import { fetchWithin } from '@/phone/network'
import { getStorage } from '@/phone/storage'
import { authorization, parseReply } from '../request'
import { settings } from '../settings'
import { store } from '../store'

let welcomed = ''
let asking: Promise<void> | undefined

/** Checks once per launch and user whether to show the reading-benefit welcome. Never rejects. */
export function loadBenefitWelcome(): Promise<void> {
  const userId = getStorage('userId') || getStorage('userMessage')?.userId
  if (!userId || !store.loginStatus) return Promise.resolve()
  if (userId === welcomed) return asking ?? Promise.resolve()
  welcomed = userId
  store.setValue('readingBenefitWelcome', null)
  const own = ask(userId).finally(() => {
    if (asking === own) asking = undefined
  })
  asking = own
  return own
}

async function ask(userId: string) {
  const isStillHere = () => welcomed === userId && store.loginStatus && getStorage('userId') === userId
  try {
    const answer = await fetchWithin(15_000, `${settings.api}/client/readingBenefit/welcome`, {
      method: 'POST',
      headers: { ...authorization(), 'Content-Type': 'application/x-www-form-urlencoded' },
    })
    const { resultCode, data } = parseReply<{ show?: boolean; activityId: string }>(await answer.text())
    if (resultCode !== '000000') throw new Error(resultCode)
    if (data?.show === true && isStillHere()) {
      store.setValue('readingBenefitWelcome', { activityId: data.activityId })
    }
  } catch {
    // The next login or start asks again.
    if (welcomed === userId) welcomed = ''
  }
}
