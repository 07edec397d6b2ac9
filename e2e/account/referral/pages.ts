import type { SweepLines } from '../../pages'

const canvasInfo = JSON.stringify({ shareNo: 36, loanNo: 7, myBookShareTimes: 215, money: 128.5 })

export default {
  'pagesmy/pages/setUp/messenger': { query: { canvasInfo } },
  'pagesmy/pages/setUp/advanced': { query: { level: 2, canvasInfo } },
  'pagesmy/pages/other/recommend': { query: { canvasInfo } },
} satisfies SweepLines
