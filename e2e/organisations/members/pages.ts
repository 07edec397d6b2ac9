import type { Opening, SweepLines } from '../../pages'
import { searching } from '../../searching'

const id = 'O004'
const asAdmin = (query: Opening['query'] = {}): Opening => ({
  as: 'keeper',
  query,
  storage: { organizeId: id },
})
const club = { query: { id: 'O011' }, storage: { organizeId: 'O011' } }

export default {
  'pagesmy/pages/other/newOrganizationHome': club,
  'pagesmy/pages/other/organizationRun': club,
  'pagesmy/pages/other/organizationInformation': club,
  'pagesmy/pages/other/organizationCreated2': club,
  'pagesmy/pages/other/organizationSet': club,
  'pagesmy/pages/other/organizationBorrowing': club,
  'pagesmy/pages/other/originationLump': asAdmin({ type: 'bookcount', select: 3 }),
  'pagesmy/pages/other/organizationMember': asAdmin({ chuanid: id }),
  'pagesmy/pages/other/organizationMembersh': asAdmin({ chuanid: id }),
  'pageshome/pages/other/organizationAuditlist': { as: 'keeper' },
  'pagesmy/pages/other/organizationAdmin': asAdmin(),
  'pagesmy/pages/other/organizationMemberChange': asAdmin(),
  'pagesmy/pages/other/organizationMemberadd2': asAdmin(),
  'pagesmy/pages/other/organizationMemberSg': {
    ...asAdmin(),
    from: 'pagesmy/pages/other/organizationMemberadd2',
    async steps(phone) {
      await phone.tap('选择青禾')
      await phone.tap('选择苏苏')
      await phone.tap('添加')
    },
  },
  'pagesmy/pages/other/organizationSelectSg': asAdmin({
    index: 0,
    allCheck: false,
    dataList: JSON.stringify([{ userId: 'K2002', warehouseCodes: ['004'] }]),
  }),
  'pagesmy/pages/other/organizationJoin': { steps: searching('书') },
  'pagesmy/pages/other/organizationMemberadd': ({ users }) => ({
    ...asAdmin(),
    steps: searching(users[2]!.shareBookNo),
  }),
} satisfies SweepLines
