import { showToast } from '@/runtime/overlays'

/** A toast that stays long enough to read a whole sentence. */
export const longToast = (text: string, duration = 2000) => showToast(text, { duration })
