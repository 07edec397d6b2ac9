import { rpx } from '@/theme/tokens'

/** Converts the rpx values in a size string ("950rpx", "50%") to CSS units. */
export const sizeOf = (text: string) => text.replace(/(\d*\.?\d+)rpx/g, (_, size) => rpx(Number(size)))
