import { LiveUpdate } from '@capawesome/capacitor-live-update'
import type { AppPackage } from '../update'

const hex = (bytes: ArrayBuffer) =>
  Array.from(new Uint8Array(bytes), (byte) => byte.toString(16).padStart(2, '0')).join('')

/** The plugin downloads the package again; the checksum ensures that it gets the verified bytes. */
export async function install({ version, url, bytes }: AppPackage) {
  const checksum = hex(await crypto.subtle.digest('SHA-256', bytes))
  await LiveUpdate.downloadBundle({ artifactType: 'zip', bundleId: version, url, checksum })
  await LiveUpdate.setNextBundle({ bundleId: version })
}
