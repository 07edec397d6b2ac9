import { nextTick, ref } from 'vue'
import { useAction } from '@/foundation/async/useAction'
import { appShare, shareTypes } from '@/foundation/share/appShare'
import { removeLocalFile } from '@/phone/localFiles'
import { hideLoading, showLoading } from '@/runtime/overlays'
import { pictureFailed, saveDialogCard } from './album'
import { useCode } from './useCode'

interface DialogCard {
  /** Where the card's code leads. */
  page: string
  scene: () => string | undefined
  /** Draws the card with the code's file, which is empty while there is none. Throws when it can't. */
  draw: (qrCodePath: string) => Promise<string>
  sharingText?: string
}

/** A card that is previewed as screen elements and drawn only when it is saved or shared. */
export function useDialogCard({ page, scene, draw, sharingText = '分享中...' }: DialogCard) {
  const show = ref(false)
  const code = useCode()
  const createShareQRCode = () => code.fetch(page, scene())

  /** Opens the card, once a record that the host has just set has reached it. */
  async function open() {
    await nextTick()
    show.value = true
    void createShareQRCode()
  }

  const saveToLocal = useAction(async (mode: 'save' | 'share') => {
    showLoading(mode === 'save' ? '保存中...' : sharingText)
    const path = await draw(code.path.value).catch(() => undefined)
    hideLoading()
    if (!path) return pictureFailed()
    if (mode === 'share') {
      show.value = false
      // Not awaited: WeChat never answers when the user stays there.
      return void appShare(shareTypes.image, '', path).then(() => removeLocalFile(path))
    }
    if (await saveDialogCard(path)) show.value = false
    removeLocalFile(path)
  })

  return { show, qrCodePath: code.path, createShareQRCode, open, saveToLocal }
}
