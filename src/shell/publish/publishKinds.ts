import type { PageAddress } from '@/runtime/pages'
export interface PublishKind {
  title: string
  text: string
  icon: string
  tone: string
  /** The page that opens; without one the shell decides. */
  page?: PageAddress
}

/** What can be published from the home tab. */
export const publishKinds: readonly PublishKind[] = [
  {
    title: '共享/转卖图书',
    text: '闲置流转 · 好书在焕新生',
    icon: 'i-tabler-recycle',
    tone: 'bg-brand-tint text-brand',
  },
  {
    title: '笔记',
    text: '浓缩知识 · 梳理思路精华',
    icon: 'i-tabler-notebook',
    tone: 'bg-teal-tint text-teal',
    page: '/pagesmy/pages/other/noteReadWrite?from=',
  },
  {
    title: '书评',
    text: '深度解读 · 分享阅读感悟',
    icon: 'i-tabler-message-star',
    tone: 'bg-price-tint text-price',
    page: '/pagesmy/pages/other/bookReviewWrite?from=',
  },
  {
    title: '书摘',
    text: '摘录金句 · 留存文字力量',
    icon: 'i-tabler-quote',
    tone: 'bg-gold-tint text-gold',
    page: '/pagesknowledge/pages/other/excerptCreate',
  },
  {
    title: '打卡',
    text: '记录日常 · 见证点滴成长',
    icon: 'i-tabler-calendar-check',
    tone: 'bg-success-tint text-success',
    page: '/pagesclock/pages/readClock?from=1&isNoneCategoryName=1',
  },
  {
    title: '活动',
    text: '以书会友 · 传递知识与温暖',
    icon: 'i-tabler-confetti',
    tone: 'bg-danger-tint text-danger',
    page: '/pagesmanagement/activity/activeCreate?type=management',
  },
]
