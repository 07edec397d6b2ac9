import { store } from '../store'
import { getStorage } from '@/phone/storage'

/** Calls this many milliseconds apart are one; a later call is a real reload. */
const sameMoment = 1000

/** Lets calls that come at the same moment, for the same region and login, share one running request. */
export function askedOnce<T>(ask: () => Promise<T>) {
  let running: { where: string; since: number; answer: Promise<T> } | undefined
  return () => {
    const where = `${getStorage('cityName')?.id} ${store.loginStatus}`
    if (running?.where !== where || Date.now() - running.since > sameMoment) {
      const asked = { where, since: Date.now(), answer: ask() }
      running = asked
      const finish = () => running === asked && (running = undefined)
      asked.answer.then(finish, finish)
    }
    return running.answer
  }
}
