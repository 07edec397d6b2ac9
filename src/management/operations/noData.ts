import type { EmptyData } from '@/shell/components/emptyData'

export const noData: EmptyData = { icon: '/mainPackageImg/emptyImg.png', text1: '暂无数据~' }
