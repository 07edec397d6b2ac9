import type { ResultStep } from '@/payment/resultFrame.vue'

export const courierThanks = '感谢您对Pagora的信任！我们将尽快安排快递人员上门取书，请您务必保持电话畅通。'

/** What both result pages of a share say when it is unpaid or has failed. */
export const unfinishedViews = (steps: ResultStep[]) => ({
  pending: { heading: '待支付', text: '请您尽快完成支付，以便我们安排快递人员上门取书。', steps },
  failed: { heading: '提交共享失败', text: '因未知原因导致共享失败，请您重试或联系客服获取帮助', steps },
})
