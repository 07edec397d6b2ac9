import { jiaoyan } from '@/foundation/place/addressRules'
import { belongsToOrganisation } from '@/foundation/records/bookWarehouse'
import { failing, type Fault } from '../common/useFaults'
import { hasBooks, type JoinApply } from '../shared/bookWarehouseJoinApply'

export const placeholders = {
  warehouse: '请填写店铺名称',
  province: '省市区县、乡镇等',
  address: '街道、小区、楼号、门牌号等',
  contactNumber: '请填写店铺的联系方式',
  workTime: '请填写店铺的营业时间',
  introduction: '请输入店铺介绍',
}

/** What both forms start with. */
export const blankApplication = (): JoinApply => ({
  personName: '',
  personNumber: '',
  personMail: '',
  warehouse: '',
  warehouseBookType: '2',
  warehouseNumRemark: '',
  provinceCode: '',
  province: '',
  cityCode: '',
  city: '',
  countyCode: '',
  county: '',
  address: '',
  contactNumber: '',
  workTime: '',
  backImage: '',
  latitude: '',
  longitude: '',
})

const shopFields = ['warehouse', 'province', 'address', 'contactNumber', 'workTime'] as const
const addressAdvice = '请规范录入详细地址。建议包含用字：街、路、村、号、院、栋、单元、座、层、楼'

const missing = (form: JoinApply, fields: (keyof JoinApply)[]): Fault[] =>
  fields
    .filter((field) => (form[field] ?? '') === '')
    .map((field) => ({ field, text: '此项为必填项', toast: '请将必填信息填写完整' }))

const isPhone = (number?: string | null) => jiaoyan('mobile').test(number ?? '')

function contactFaults({ address, contactNumber }: JoinApply, duration: number): Fault[] {
  const named = jiaoyan('address')
    .split('/')
    .some((word) => address?.includes(word))
  return [
    ...(named ? [] : [{ field: 'address', text: addressAdvice, duration }]),
    ...failing([!isPhone(contactNumber), 'contactNumber', '请输入正确的店铺联系电话']),
  ]
}

export const shopFaults = (form: JoinApply) => [
  ...missing(form, [...shopFields, 'introduction', 'backImage']),
  ...contactFaults(form, 1000),
]

export const coBuildingFaults = (form: JoinApply) => [
  ...missing(form, ['personName', 'personNumber', ...shopFields]),
  ...missing(form, belongsToOrganisation(form) ? ['ownerId'] : []),
  ...missing(form, hasBooks(form) ? ['warehouseNumRemark'] : []),
  ...failing(
    [!isPhone(form.personNumber), 'personNumber', '请输入正确的个人联系电话'],
    [form.personMail && !jiaoyan('email').test(form.personMail), 'personMail', '请输入正确的邮箱'],
  ),
  ...contactFaults(form, 2000),
]

/** The owner's fields for the organisation that was picked, if the owner is to be one. */
export function ownerFields(form: JoinApply, picked?: Record<string, unknown>) {
  const owner = belongsToOrganisation(form) ? picked : undefined
  return { ownerId: String(owner?.id ?? ''), ownerName: String(owner?.organizeName ?? '') }
}
