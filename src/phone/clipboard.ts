import { isNative } from './platform'

/** False when the clipboard can't be written. */
export async function writeClipboard(text: string): Promise<boolean> {
  try {
    if (isNative) await (await import('@capacitor/clipboard')).Clipboard.write({ string: text })
    else await navigator.clipboard.writeText(text)
    return true
  } catch {
    return false
  }
}

/** The text on the clipboard; undefined when it may not be read. */
export async function tryReadClipboard(): Promise<string | undefined> {
  try {
    if (!isNative) return await navigator.clipboard.readText()
    return (await (await import('@capacitor/clipboard')).Clipboard.read()).value
  } catch {
    return undefined
  }
}

/** The text on the clipboard; empty when there is none or it may not be read. */
export const readClipboard = async () => (await tryReadClipboard()) ?? ''
