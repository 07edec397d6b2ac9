import type { SweepLines } from '../pages'

export default {
  'pages/my/index': { as: 'keeper' },
  'pagesmy/pages/setUp/personalInformation': { as: 'U1003' },
  'pagesmy/pages/setUp/setName': { query: { type: 'name' } },
  'pagesmy/pages/other/questionDetails': ({ problemFeedbacks }) => ({
    query: { id: problemFeedbacks[1]!.id },
  }),
  'pageshome/pages/other/addressEditing': { query: { id: 'AD1' } },
  'pageshome/pages/loginRules/serviceAgreement': (_, origin) => ({
    query: { name: '服务条款' },
    storage: { url: `${origin}/clause/clause.html` },
  }),
} satisfies SweepLines
