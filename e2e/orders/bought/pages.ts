import type { SweepLines } from '../../pages'

export default {
  'pagesmy/pages/other/loanSlipDetailSecond': ({ orderSeconds }) => ({
    query: { id: orderSeconds.find(({ orderVerifyType }) => orderVerifyType === 2)!.id },
  }),
  'pagesmy/pages/other/loanSlipDetailsNew': ({ orderNews }) => ({
    query: { id: orderNews.find(({ orderType, status }) => orderType === 1 && status === 4)!.id },
  }),
  'pagesmy/pages/other/loanSlipDetailGroup': ({ orderNews }) => ({
    query: { id: orderNews.find(({ orderType, status }) => orderType === 2 && status === 7)!.id },
  }),
  'pagesmy/pages/other/verificationRecord': ({ returnChecks }) => ({
    query: { itemId: returnChecks[0]!.bookItemId },
  }),
} satisfies SweepLines
