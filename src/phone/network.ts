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
