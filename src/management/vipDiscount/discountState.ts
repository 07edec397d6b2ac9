import { momentOf, type DateText } from '@/foundation/format/dates'

/** "1" inside the window, bounds included; "2" before it; "3" after it, or when it can't be read. */
export function isDuringDate(start: DateText, end: DateText, now = Date.now()) {
  if (momentOf(start) <= now && now <= momentOf(end)) return '1'
  return momentOf(start) > now ? '2' : '3'
}

interface DiscountState {
  dot: 'grey' | 'green' | 'red'
  label?: string
}

/** `status`: 1 awaiting activation, 2 active, 3 stopped. */
export function discountState(window: ReturnType<typeof isDuringDate>, status?: string): DiscountState {
  const inside = window === '1'
  if (status === '3') return { dot: inside ? 'red' : 'grey', label: '已停用' }
  if (status === '2')
    return inside
      ? { dot: 'green', label: '生效中' }
      : { dot: 'grey', label: window === '2' ? '待生效' : '已失效' }
  if (!inside) return { dot: 'grey' }
  return status === '1' ? { dot: 'grey', label: '待启用' } : { dot: 'red' }
}
