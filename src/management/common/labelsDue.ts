import { getStorage, setStorage } from '@/phone/storage'
import { hideToast, showModal } from '@/runtime/overlays'

/** How many labels the copies of a share order still lack, by the copy's id. */
type LabelsDue = Record<string, number>

/** What labelling while entering has left undone, since the server takes every entered copy for labelled. */
export const labelsDueOf = (shareId: string): LabelsDue => getStorage('labelsDue')?.[shareId] ?? {}

/** Without any the order is forgotten. */
export function keepLabelsDue(shareId: string, due: LabelsDue = {}) {
  const { [shareId]: before, ...others } = getStorage('labelsDue') ?? {}
  if (Object.keys(due).length) setStorage('labelsDue', { ...others, [shareId]: due })
  else if (before) setStorage('labelsDue', others)
}

/** A label of this copy has come out, whichever order it belongs to. */
export function labelCameOut(id: string) {
  for (const [shareId, { [id]: left, ...others }] of Object.entries(getStorage('labelsDue') ?? {}))
    if (left) keepLabelsDue(shareId, others)
}

/** Asks before books go on without their labels. */
export async function goUnlabelled(books: number, step: string) {
  if (!books) return true
  // The printer's failure would lie on the question.
  hideToast()
  const content = `${books}本图书还没有打签，仍要${step}吗？`
  return showModal({ title: '提示', content, confirmText: `仍要${step}` })
}
