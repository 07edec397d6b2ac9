import type { LocalServer } from '../../server/index'
import { expect, test } from '../fixtures'
import { refused } from '../network'
import { press } from '../steps'

type Db = LocalServer['db']

interface Step {
  name: string
  page: string
  as?: string
  /** Changes the records first. */
  given?: (db: Db) => unknown
  /** What leads to the last tap: texts to tap, or a field's label with its text. */
  before?: (string | [label: string, text: string | ((db: Db) => string)])[]
  tap: string
  /** The button of the question that follows. */
  answer?: string
  request: string
  says: string
  /** What the page shows then, or the page below it. */
  sees: string | RegExp
}

const other = 'pagesmy/pages/other'
const home = `${other}/newOrganizationHome`
const staff = 'pagesSetting/pages/warehousePeople?warehouseCode=004'
const administrators = 'pagesSetting/pages/organizationAdmin?organizeId=O004'
const numberOf = (id: string) => (db: Db) => db.users.find(({ userId }) => userId === id)!.shareBookNo

const steps: Step[] = [
  {
    name: "a pavilion's new administrator",
    page: staff,
    before: ['新增', ['请输入Lunvar', numberOf('U1004')], '搜索'],
    tap: '添加',
    request: 'warehouseAccess/addAdmin',
    says: '添加成功',
    sees: '3人',
  },
  {
    name: 'an administrator taken from a pavilion',
    page: staff,
    before: ['小鹿'],
    tap: '删除',
    answer: '确定',
    request: 'warehouseAccess/removeAdmin',
    says: '删除成功',
    sees: '1人',
  },
  {
    name: 'a pavilion handed over',
    page: staff,
    before: ['小鹿'],
    tap: '移交',
    answer: '确定',
    request: 'warehouseAccess/transferSuper',
    says: '移交成功',
    sees: '2人',
  },
  {
    name: "an organisation's administrator removed by an operator",
    page: administrators,
    before: ['管理', '小鹿'],
    tap: '删除',
    answer: '确定',
    request: 'userOrganizeMember/removeAdmin',
    says: '删除成功',
    sees: '1人',
  },
  {
    name: 'an organisation handed over by an operator',
    page: administrators,
    before: ['管理', '小鹿'],
    tap: '移交',
    answer: '确定',
    request: 'transferSuperAdmin',
    says: '移交成功',
    sees: '2人',
  },
  {
    name: 'applications decided by an operator',
    page: 'pagesSetting/pages/organizationAudit',
    before: ['全选'],
    tap: '拒绝',
    answer: '确定',
    request: 'userOrganizeApply/verify',
    says: '申请已处理',
    sees: '暂无成员申请~',
  },
  {
    name: 'an application decided on the phone',
    page: `${other}/organizationMembersh?chuanid=O004`,
    before: ['选择石榴'],
    tap: '通过',
    answer: '确定',
    request: 'userOrganizeApply/verify',
    says: '申请已处理',
    sees: '已选0人',
  },
  {
    name: 'the applications to all organisations',
    page: 'pageshome/pages/other/organizationAuditlist',
    before: ['全选'],
    tap: '通过',
    answer: '确定',
    request: 'userOrganizeApply/verify',
    says: '申请已处理',
    sees: '暂无成员申请~',
  },
  {
    name: 'a member added',
    page: `${other}/organizationMemberadd`,
    before: [['请输入Lunvar', numberOf('U1003')], '搜索'],
    tap: '添加',
    answer: '确定',
    request: 'addByAdmin',
    says: '已添加',
    sees: '已添加',
  },
  {
    name: 'a member removed',
    page: `${other}/organizationMember?chuanid=O004`,
    before: ['管理', '青禾'],
    tap: '删除',
    answer: '确定',
    request: 'removeByAdmin',
    says: '操作成功',
    sees: '4人',
  },
  {
    name: 'a member found and removed',
    page: `${other}/organizationMemberadd?type=2`,
    before: [['请输入Lunvar', numberOf('U1004')], '搜索', '青禾'],
    tap: '删除',
    answer: '确定',
    request: 'removeByAdmin',
    says: '操作成功',
    sees: '搜索结果为空～',
  },
  {
    name: 'an organisation handed over on the phone',
    page: `${other}/organizationMemberChange`,
    before: ['小鹿'],
    tap: '确定移交',
    request: 'transferSuperAdmin',
    says: '操作成功',
    sees: '我的',
  },
  {
    name: 'an application with a message',
    page: `${home}?id=O011`,
    as: 'U1012',
    given: (db) => (db.organizeSettings.O011!.applyJoinVerityType = 1),
    before: ['申请加入', ['请填写姓名和院系', '阿远']],
    tap: '发送申请',
    request: 'applyJoin',
    says: '已申请',
    sees: '我的',
  },
  {
    name: 'a registration at a pavilion',
    page: `${home}?id=O008&warehouseCode=008`,
    as: 'U1003',
    before: ['申请加入书阁'],
    tap: '登记',
    request: 'warehouseAccess/apply',
    says: '已登记',
    sees: '我的',
  },
  {
    name: 'a member who quits',
    page: `${home}?id=O011`,
    as: 'U1008',
    tap: '退出组织',
    answer: '确定',
    request: 'quitOrganize',
    says: '',
    sees: '我的',
  },
]

for (const { name, page, as = 'keeper', given, before = [], tap, answer, request, says, sees } of steps)
  test(`${name}: the record tells it when the answer is lost`, async ({ app, server }) => {
    given?.(server.db)
    await app.open(page, { as, storage: as === 'keeper' ? { organizeId: 'O004' } : {} })
    for (const act of before) {
      if (typeof act === 'string') await app.tap(act)
      else await app.fill(act[0], typeof act[1] === 'string' ? act[1] : act[1](server.db))
    }
    await app.settle()
    await app.loseAnswer(request)
    await press(app, tap)
    if (answer) await app.page.getByRole('dialog').last().getByRole('button', { name: answer }).tap()
    if (says) await expect(app.toast).toHaveText(says)
    await app.sees(sees)
  })

for (const [page, reading] of [
  ['pagesSetting/pages/organizationAudit', /queryUserJoinApplyList|auditSummary/],
  [`${other}/organizationMembersh?chuanid=O004`, /userOrganizeApply\/query/],
  ['pageshome/pages/other/organizationAuditlist', /queryUserJoinApplyList/],
] as const)
  test(`${page}: who was let in has left a list that can't be read again`, async ({ app }) => {
    const applicant = app.screen.getByText('石榴')
    await app.open(page, { as: 'keeper', storage: { organizeId: 'O004' } })
    await app.tap('选择石榴')
    await app.page.route(reading, refused())
    await app.tap('通过')
    await app.tap('确定')
    await app.sees('重试')
    await expect(applicant).toHaveCount(0)
    await app.page.unroute(reading)
    await app.tap('重试')
    await app.settle()
    await expect(applicant).toHaveCount(0)
  })
