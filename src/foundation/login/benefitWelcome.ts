import { getStorage } from '@/phone/storage'
import { benefitRequest } from '../request/benefitRequest'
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
    const data = await benefitRequest<{ show?: boolean; activityId: string }>('welcome', {}, 'POST', false)
    if (data?.show === true && isStillHere()) {
      store.setValue('readingBenefitWelcome', { activityId: data.activityId })
    }
  } catch {
    // The next login or start asks again.
    if (welcomed === userId) welcomed = ''
  }
}
