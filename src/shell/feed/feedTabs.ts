import type { FeedFilter } from './homeWaterfall'

export interface FeedTab extends FeedFilter {
  label: string
  /** The noun used in the tab's empty message. */
  word: string
}

const tabs = {
  tab1: { label: '全部', word: '内容' },
  tab2: { label: '图书', word: '图书', homeWaterfallType: '2' },
  tab9: { label: '听书', word: '听书', homeWaterfallType: '9' },
  tab10: { label: '积分商城', word: '商品', homeWaterfallType: '10' },
  tab3: { label: '活动', word: '活动', homeWaterfallType: '1' },
  tab8: { label: '知圈', word: '知圈', homeWaterfallTypeArr: '3,4,6,7' },
  tab4: { label: '笔记', word: '笔记', homeWaterfallType: '3' },
  tab5: { label: '书评', word: '书评', homeWaterfallType: '4' },
  tab6: { label: '书摘', word: '书摘', homeWaterfallType: '6' },
  tab7: { label: '打卡', word: '随拍/打卡', homeWaterfallType: '7' },
} satisfies Record<string, FeedTab>

export type FeedTabKey = keyof typeof tabs
export const feedTabs: Record<FeedTabKey, FeedTab> = tabs

/** The row above the feed; "知圈" stands for the circle, whose tabs have a menu of their own. */
export const rowTabs = ['tab1', 'tab2', 'tab9', 'tab10', 'tab3', 'tab8'] as const
export const circleTabs = ['tab8', 'tab4', 'tab5', 'tab6', 'tab7'] as const
export const circleNames = circleTabs.map((key) => (key === 'tab8' ? '全部' : tabs[key].label))

export const isCircle = (key: FeedTabKey) => (circleTabs as readonly string[]).includes(key)
