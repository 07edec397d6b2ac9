import { useLeaving } from '@/foundation/navigation/useLeaving'
import type { Pavilion } from '@/foundation/records/bookWarehouse'
import { setStorage } from '@/phone/storage'
import { topPage, usePage } from '@/runtime/pages'

/** Hands a pavilion to the share form, which lies so many pages below. */
export function useShareChoice(pages: number) {
  const page = usePage()
  const leave = useLeaving()
  return (pavilion: Pavilion, index: number) => {
    // A second tap while the page slides away must change nothing.
    if (topPage() !== page) return
    const chosen = { ...pavilion, index }
    setStorage('warseAddress', chosen)
    return leave(0, pages)
  }
}
