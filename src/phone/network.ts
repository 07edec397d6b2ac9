import { isNative } from './platform'

export type NetworkType = 'none' | 'wifi' | 'cellular' | 'unknown'

const atDesk = (): NetworkType => (navigator.onLine ? 'unknown' : 'none')

export const networkType: () => Promise<NetworkType> = isNative
  ? async () => {
      const { Network } = await import('@capacitor/network')
      return (await Network.getStatus()).connectionType
    }
  : async () => atDesk()

/** Calls back at every change; answers what ends it. */
export function onNetworkChange(work: (type: NetworkType) => void) {
  const changed = () => void networkType().then(work)
  addEventListener('online', changed)
  addEventListener('offline', changed)
  return () => {
    removeEventListener('online', changed)
    removeEventListener('offline', changed)
  }
}

/**
 * Sends a request that fails when its answer takes longer than given. The phone sends what carries a body in a way of
 * its own, which pays no heed to a signal, so the answer is given up here too.
 */
export function fetchWithin(
  milliseconds: number,
  address: string,
  options: RequestInit = {},
): Promise<Response> {
  const signal = AbortSignal.timeout(milliseconds)
  const late = new Promise<never>((_, reject) =>
    signal.addEventListener('abort', () => reject(signal.reason as Error)),
  )
  return Promise.race([fetch(address, { ...options, signal }), late])
}
