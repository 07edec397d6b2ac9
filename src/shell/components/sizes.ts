import { rpx } from '@/theme/tokens'

/** A size that a page gives as text ("950rpx", "50%") as the styles take it. */
export const sizeOf = (text: string) => text.replace(/(\d*\.?\d+)rpx/g, (_, size) => rpx(Number(size)))
