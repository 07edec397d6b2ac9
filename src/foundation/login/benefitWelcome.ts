import { fetchWithin } from '@/phone/network'
import { getStorage } from '@/phone/storage'
import { authorization, type Reply } from '../request'
import { settings } from '../settings'
import { store } from '../store'
import type { LoginRecord } from '../records/user'

let welcomed = ''
let asking: Promise<void> | undefined

/** Asks once a run for each user whether the reading benefit greets them. Never fails. */
export function loadBenefitWelcome(): Promise<void> {
  const userId = getStorage<string>('userId') || getStorage<LoginRecord>('userMessage')?.userId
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
    const { resultCode, data } = (await answer.json()) as Reply<{ show?: boolean; activityId: string }>
    if (resultCode !== '000000') throw new Error(resultCode)
    if (data.show === true && isStillHere()) {
      store.setValue('readingBenefitWelcome', { activityId: data.activityId })
    }
  } catch {
    // The next login or start asks again.
    if (welcomed === userId) welcomed = ''
  }
}
