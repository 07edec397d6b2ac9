export interface TipsContent {
  title: '报名成功' | '已提交候补' | '提醒'
  text: string
  text2?: string
  buttonCount?: 1 | 2
  showCancelImage?: boolean
  cancelText?: string
  /** Makes the button lead to the poster; without it the button only closes. */
  confirmText?: string
}

export const tips = {
  registered: {
    title: '报名成功',
    text: '活动报名成功',
    text2: '邀请好友一起来参加吧！',
    showCancelImage: true,
    confirmText: '分享到微信',
  },
  waiting: { title: '已提交候补', text: '候补成功后，您将收到短信提醒', text2: '请务必关注短信通知' },
  absent: {
    title: '提醒',
    text: '您近期存在缺席活动的记录',
    text2: '多次缺席活动将导致您无法参加其它活动，请务必准时出席',
  },
} satisfies Record<string, TipsContent>
