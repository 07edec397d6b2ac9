import { version } from '../../package.json'
import { isNative } from './platform'

/** The version of the web package that runs now. */
export const packageVersion = async (): Promise<string> => version

/** The version of the installed phone app that carries the package. */
export async function runtimeVersion(): Promise<string> {
  if (!isNative) return version
  const { App } = await import('@capacitor/app')
  return (await App.getInfo()).version
}

/** The versions that were installed but didn't start, so that the phone went back to the one before. */
export async function failedVersions(): Promise<string[]> {
  if (!isNative) return []
  const { LiveUpdate } = await import('@capawesome/capacitor-live-update')
  return (await LiveUpdate.getBlockedBundles()).bundleIds
}

/** Only a phone has a package to replace: a browser loads the newest one by itself. */
export const canInstall = isNative

export interface AppPackage {
  version: string
  /** The download address; what it serves is installed only if it equals the verified `bytes`. */
  url: string
  bytes: ArrayBuffer
}

/** Puts a checked package in the place of the running one, from the next restart on. Rejects when it can't. */
export async function installPackage(file: AppPackage): Promise<void> {
  if (!canInstall) throw new Error('a browser loads the newest package by itself')
  await (await import('./native/update')).install(file)
}
