import type { City } from '@/foundation/place/region'
import { store } from '@/foundation/store'
import { getStorage } from '@/phone/storage'

/** Calls that come while the same is being asked get the answer that is on its way. */
export function askedOnce<T>(ask: () => Promise<T>) {
  let running: { where: string; answer: Promise<T> } | undefined
  return () => {
    const where = `${getStorage<City>('cityName')?.id} ${store.loginStatus}`
    if (running?.where !== where) {
      const asked = { where, answer: ask() }
      running = asked
      void asked.answer.finally(() => running === asked && (running = undefined))
    }
    return running.answer
  }
}
