import { settings } from '@/foundation/settings'

interface Tutorial {
  fileName: string
  /** Only where a topic has several videos. */
  name?: string
}

const one = (fileName: string): Tutorial[] => [{ fileName }]

/** The videos of each topic, by its title. */
export const mainTopics: Record<string, Tutorial[]> = {
  书架管理: one('1bookLattice.mov'),
  新增共享: [
    { fileName: '2addShare.mov', name: '图书录入' },
    { fileName: '13enterSameSetBook.mov', name: '录入同套图书' },
  ],
  共享订单: one('3shareOnShelf.mov'),
  图书管理: one('4bookSystem.mov'),
  还书核验: one('5returnVerify.mov'),
  快递配货: one('6expressDistribute.mov'),
  图书盘点: one('7bookInventory.mov'),
  图书查询: one('8bookquery.mov'),
  书阁设置: one('10warehouseSetting.mov'),
}

export const otherTopics: Record<string, Tutorial[]> = {
  书阁切换: one('9warehouseChange.mov'),
  '借出图书/店内借阅记录/运营数据/书阁码': one('11other.mov'),
}

export const topics = new Map(Object.entries({ ...mainTopics, ...otherTopics }))

export const videoAddress = (fileName: string) => `${settings.api}/sso/image/video?fileName=${fileName}`
