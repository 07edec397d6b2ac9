import { showToast } from '@/runtime/overlays'

/** The short toast of the keeper's pages. */
export const say = (text: string, duration = 1000) => showToast(text, { duration })

export const nothingChosen = '请先选择数据！'
