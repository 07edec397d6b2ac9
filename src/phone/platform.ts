/** The native shell injects `Capacitor` before the first script runs; a browser has none. */
const shell = (globalThis as { Capacitor?: { getPlatform?: () => string } }).Capacitor?.getPlatform?.()

export type Platform = 'ios' | 'android' | 'web'

export const platform: Platform = shell === 'ios' || shell === 'android' ? shell : 'web'
export const isNative = platform !== 'web'
