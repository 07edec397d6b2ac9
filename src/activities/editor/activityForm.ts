import { minutePart, momentOf } from '@/foundation/format/dates'
import { imageIds } from '@/foundation/format/images'
import { isMobile } from '@/foundation/place/addressRules'
import { activityBlockList } from '@/foundation/records/activityBlocks'
import {
  activityOwnerTypes,
  feeTypes,
  isCharged,
  questionKeys,
  type ActivityWarehouse,
} from '../shared/activity'

const fields = [
  'activityName',
  'province',
  'provinceCode',
  'city',
  'cityCode',
  'county',
  'countyCode',
  'latitude',
  'longitude',
  'address',
  'activityTime',
  'activityEndTime',
  'activityDuration',
  'registrationDeadline',
  'contactPhone',
  'wechatNo',
  'coverImageId',
  'registrationForm',
  'maxRegistrationCount',
  'maxAdultCount',
  'maxChildCount',
  'registrationFeeType',
  'registrationFee',
  'adultFeeType',
  'adultFeeAmount',
  'childFeeType',
  'childFeeAmount',
  'signInType',
] as const
type Field = (typeof fields)[number]

const timeFields = ['activityTime', 'activityEndTime', 'registrationDeadline'] as const
const individualFee = ['registrationFeeType', 'registrationFee'] as const
const familyOnly = [
  'maxAdultCount',
  'maxChildCount',
  'adultFeeType',
  'adultFeeAmount',
  'childFeeType',
  'childFeeAmount',
] as const
/** What can't be changed once the activity is published. */
const lockedFields = ['registrationForm', 'signInType', ...individualFee, ...familyOnly]

/** The activity while it is edited: every value as text, empty when unset, times without seconds. */
export function formOf(activity: Partial<ActivityWarehouse> = {}) {
  const values = Object.fromEntries(fields.map((name) => [name, String(activity[name] ?? '')])) as Record<
    Field,
    string
  >
  // Zero means unset, except in a fee.
  for (const name of fields) if (activity[name] === 0 && !/Fee$|Amount$/.test(name)) values[name] = ''
  for (const name of timeFields) values[name] = minutePart(values[name])
  return {
    ...values,
    pictures: imageIds(activity.promotionImage),
    activityIntroduction: activityBlockList(activity.activityIntroduction),
    /** The organiser's own questions; undefined until they have been set. */
    questions: activity.registrationForm ? questionKeys.flatMap((key) => activity[key] || []) : undefined,
  }
}
export type ActivityForm = ReturnType<typeof formOf>

const registrationForms = { individual: '1', family: '2', none: '3' } as const

export const formIs = ({ registrationForm }: ActivityForm, name: keyof typeof registrationForms) =>
  registrationForm === registrationForms[name]

export const fixedQuestions = (form: ActivityForm) =>
  formIs(form, 'family') ? ['家长姓名', '手机号', '大人数量', '孩子数量'] : ['姓名', '手机号']

export function chooseForm(form: ActivityForm, registrationForm: string) {
  if (form.registrationForm === registrationForm) return
  Object.assign(form, { registrationForm, maxRegistrationCount: '', questions: undefined })
  if (!formIs(form, 'individual')) for (const name of individualFee) form[name] = ''
  if (!formIs(form, 'family')) for (const name of familyOnly) form[name] = ''
}

const day = 86_400_000

/** A moment as the form holds it, "2025-03-08 14:30" in local time. */
export function minuteText(moment: number) {
  const local = moment - new Date(moment).getTimezoneOffset() * 60_000
  return Number.isNaN(local) ? '' : new Date(local).toISOString().slice(0, 16).replace('T', ' ')
}

/** A new start voids the end and proposes the deadline: a day earlier, unless that has passed. */
export function chooseStart(form: ActivityForm, start: string, now = Date.now()) {
  const dayBefore = momentOf(start) - day
  form.activityTime = start
  form.activityEndTime = form.activityDuration = ''
  form.registrationDeadline = dayBefore > now ? minuteText(dayBefore) : start
}

export function chooseDuration(form: ActivityForm, seconds: number) {
  form.activityDuration = String(seconds)
  form.activityEndTime = minuteText(momentOf(form.activityTime) + seconds * 1000)
}

/** Gives the reason when the end is refused; the end then falls back to the start. */
export function chooseEnd(form: ActivityForm, end: string) {
  const length = momentOf(end) - momentOf(form.activityTime)
  const refusal =
    length < 0 ? '活动结束时间不能早于活动开始时间' : length > 30 * day ? '活动时长不能超过30天' : undefined
  chooseDuration(form, refusal ? 0 : length / 1000)
  return refusal
}

/** Gives the reason when the deadline is refused; it then falls back to the start. */
export function chooseDeadline(form: ActivityForm, deadline: string) {
  const late = momentOf(deadline) > momentOf(form.activityTime)
  form.registrationDeadline = late ? form.activityTime : deadline
  return late ? '活动截止时间不能大于活动开始时间' : undefined
}

type Check = [failed: unknown, toast: string]
const firstFault = (checks: Check[]) => checks.find(([failed]) => failed)?.[1]

/** A fee of 0 is a fee; a negative one is none. */
const lacksFee = (type: string, amount: string) => isCharged(type) && !(parseFloat(amount) >= 0)

export function publishFault(form: ActivityForm) {
  const [individual, family] = [formIs(form, 'individual'), formIs(form, 'family')]
  return firstFault([
    [!form.activityName, '请输入活动名称'],
    [!form.province, '请选择地区'],
    [!form.address, '请选择活动地址'],
    [!form.activityTime, '请选择活动开始时间'],
    [momentOf(form.registrationDeadline) > momentOf(form.activityTime), '活动开始时间不能小于活动截止时间'],
    [!form.activityEndTime, '请选择活动结束时间'],
    [!Number(form.activityDuration), '请输入活动时长'],
    [!form.contactPhone, '请输入联系电话'],
    [!isMobile(form.contactPhone), '请输入正确的联系电话'],
    [!form.pictures.length, '请上传宣传图片'],
    [!form.registrationDeadline, '请选择活动截止时间'],
    [!form.registrationForm, '请选择报名形式'],
    [individual && !form.maxRegistrationCount, '请输入最多报名人数'],
    [individual && !form.registrationFeeType, '请设置报名费用'],
    [individual && lacksFee(form.registrationFeeType, form.registrationFee), '请输入报名费用'],
    [family && !form.maxRegistrationCount, '请输入最多报名家庭数'],
    [family && !(form.adultFeeType && form.childFeeType), '请设置报名费用'],
    [family && lacksFee(form.adultFeeType, form.adultFeeAmount), '请输入报名费用'],
    [family && lacksFee(form.childFeeType, form.childFeeAmount), '请输入报名费用'],
    [!formIs(form, 'none') && !form.signInType, '请设置现场签到'],
  ])
}

/** Asked before a new activity is published that nobody can join any more, as a copy with the old times. */
export function lateQuestion(form: ActivityForm, now = Date.now()) {
  if (momentOf(form.activityEndTime) < now) return '活动结束时间已过，确定发布？'
  if (!formIs(form, 'none') && momentOf(form.registrationDeadline) < now)
    return '报名截止时间已过，确定发布？'
}

/** The groups of fields that are edited in the dialog, with what each writes back. */
export const dialogFields = {
  activityName: ['activityName'],
  address: ['address'],
  maxRegistrationCount: ['maxRegistrationCount', 'maxAdultCount', 'maxChildCount'],
  registrationFee: [...individualFee, 'adultFeeType', 'adultFeeAmount', 'childFeeType', 'childFeeAmount'],
  registrationInformation: ['questions'],
} satisfies Record<string, (keyof ActivityForm)[]>
export type ActiveKey = keyof typeof dialogFields

const outside = (count: string, least: number) => !(Number(count) >= least && Number(count) <= 999)
const feeChecks = (type: string, amount: string, name: string): Check[] => [
  [lacksFee(type, amount), `请输入${name}`],
  [isCharged(type) && Number(amount) > 99999, `${name}需小于等于99999`],
]
const limitChecks = (count: string, name: string): Check[] => [
  [!count, `请输入${name}`],
  [outside(count, 1), `${name}需大于等于1且小于等于999`],
]

/** What keeps the dialog open. `registered` places of a published activity are taken already. */
export function dialogFault(key: ActiveKey, form: ActivityForm, registered = 0) {
  const family = formIs(form, 'family')
  const count = form.maxRegistrationCount
  const taken: Check = [Number(count) < registered, '最多报名人数不能小于已报名人数']
  const checks: Record<ActiveKey, Check[]> = {
    activityName: [
      [!form.activityName.trim(), '请输入活动名称'],
      [form.activityName.length > 30, '活动名称不能超过30个字'],
    ],
    address: [[!form.address.trim(), '请输入详细地址']],
    registrationFee: family
      ? [
          [!form.adultFeeType, '请选择大人报名费类型'],
          [!form.childFeeType, '请选择孩子报名费类型'],
          ...feeChecks(form.adultFeeType, form.adultFeeAmount, '每个家庭大人报名费'),
          ...feeChecks(form.childFeeType, form.childFeeAmount, '每个家庭孩子报名费'),
        ]
      : feeChecks(form.registrationFeeType, form.registrationFee, '报名费用'),
    maxRegistrationCount: family
      ? [
          [!count, '请输入最多报名家庭数'],
          [outside(count, 2), '报名家庭数需大于等于2组且小于等于999组'],
          taken,
          ...limitChecks(form.maxAdultCount, '每个家庭大人限制'),
          ...limitChecks(form.maxChildCount, '每个家庭孩子限制'),
        ]
      : [[!count, '请输入最多报名人数'], [outside(count, 2), '报名人数需大于等于2人且小于等于999人'], taken],
    registrationInformation: [],
  }
  return firstFault(checks[key])
}

export type Mode = 'new' | 'copy' | 'draft' | 'edit'

interface Saving {
  mode: Mode
  asDraft?: boolean
  warehouseCode: string
  /** The activity that was read; none for a new one. */
  source?: ActivityWarehouse
}

/** The body of a create or update request. */
export function requestOf(form: ActivityForm, { mode, asDraft, warehouseCode, source }: Saving) {
  const body: Record<string, unknown> = {
    id: mode === 'draft' || mode === 'edit' ? source?.id : '',
    ...Object.fromEntries(fields.map((name) => [name, form[name]])),
    ...(warehouseCode
      ? { warehouseCode, activityOwnerType: activityOwnerTypes.pavilion }
      : { activityOwnerType: activityOwnerTypes.user }),
    status: asDraft ? '1' : mode === 'edit' ? String(source?.status ?? '') : '2',
    promotionImage: form.pictures.join(','),
    activityIntroduction: JSON.stringify(form.activityIntroduction),
    signInType: Number(form.signInType) || (asDraft ? '' : 2),
  }
  for (const name of ['latitude', 'longitude', 'activityDuration', 'registrationForm'] as const)
    body[name] = form[name] && Number(form[name])
  for (const name of timeFields) body[name] = form[name] && `${form[name]}:00`
  if (!formIs(form, 'individual'))
    body.registrationFeeType =
      form.registrationForm &&
      ([form.adultFeeType, form.childFeeType].some(isCharged) ? feeTypes.charged : feeTypes.free)
  for (const [at, key] of questionKeys.entries()) {
    // Answers refer to the numbers of a published activity's questions, so these stay as they are.
    const label = mode === 'edit' ? source?.[key] : form.questions?.[at]
    // An update keeps what isn't sent: a draft's removed questions would come back.
    if (label || mode === 'draft') body[key] = label ?? ''
  }
  if (mode === 'edit') for (const name of lockedFields) delete body[name]
  return body
}
