import { onScopeDispose } from 'vue'
import { getShareQRCode } from '@/foundation/share/shareCode'
import { removeLocalFile } from '@/phone/localFiles'
import { useLocalFile } from './useLocalFile'

/** The mini-program code of a card. `path` is empty until it has arrived, and never that of an earlier record. */
export function useCode() {
  const path = useLocalFile()
  let last = 0
  onScopeDispose(() => void last++)

  async function fetch(page: string, scene?: string | null, look?: object) {
    const own = ++last
    path.value = ''
    const file = scene ? await getShareQRCode(page, scene, look) : undefined
    if (own === last) path.value = file ?? ''
    else removeLocalFile(file)
  }

  /** For a card that is no use without its code: throws when it didn't come. */
  async function need(...code: Parameters<typeof fetch>) {
    await fetch(...code)
    if (!path.value) throw new Error('The code of the card did not come')
  }

  return { path, fetch, need }
}
