import type { SweepLines } from '../../pages'

const as = 'keeper'
const page = { as, query: { id: 'O001' } }
const people = { as, query: { organizeId: 'O004', userIds: 'K2002,U1004' } }

export default {
  'pagesSetting/pages/organizationAudit': (db) => {
    db.warehouseMembers.push({
      id: 1,
      userId: 'U1003',
      warehouseCode: '008',
      status: 1,
      remark: '南风-研发部',
    })
    return { as }
  },
  'pagesSetting/pages/organizationAdmin': { as, query: { organizeId: 'O004' } },
  'pagesSetting/pages/organizationMemberSg': people,
  'pagesSetting/pages/organizationSelectSg': people,
  'pagesSetting/pages/organizationHome': (db) => {
    db.organizePages.push({ ...db.organizePages[0]!, id: 'O004', imageId: '' })
    return { as }
  },
  'pagesSetting/pages/organizationHomeDetail': page,
  'pagesSetting/pages/organizationHomeEdit': page,
  'pagesSetting/pages/organizationHomeWarehouses': page,
  'pagesSetting/pages/organizationContentList': { as, query: { organizeId: 'O001', type: 'culture' } },
  'pagesSetting/pages/organizationContentEdit': (db) => ({
    as,
    query: { organizeId: 'O001', type: 'culture', id: db.organizeCultures[0]!.id },
  }),
  'pagesSetting/pages/warehousePeople': { as, query: { warehouseCode: '004' } },
  'pagesSetting/pages/warehouseBorrowSettings': { as, query: { warehouseCode: '011' } },
} satisfies SweepLines
