import { isNative } from './platform'

type NetworkType = 'none' | 'wifi' | 'cellular' | 'unknown'

const atDesk = (): NetworkType => (navigator.onLine ? 'unknown' : 'none')

export const networkType: () => Promise<NetworkType> = isNative
  ? async () => {
      const { Network } = await import('@capacitor/network')
      return (await Network.getStatus()).connectionType
    }
  : async () => atDesk()

/**
 * A fetch with a timeout. The native HTTP client, which sends every request with a body, ignores the abort signal,
 * so the promise is rejected here too.
 */
export function fetchWithin(
  milliseconds: number,
  address: string,
  options: RequestInit = {},
): Promise<Response> {
  const request = new AbortController()
  return new Promise((resolve, reject) => {
    // The timer runs on after the headers have come, so that it also ends a body that stalls.
    setTimeout(() => {
      const timeout = new DOMException('The request timed out', 'TimeoutError')
      reject(timeout)
      request.abort(timeout)
    }, milliseconds)
    fetch(address, { ...options, signal: request.signal }).then(resolve, reject)
  })
}
