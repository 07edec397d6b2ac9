import type { Amount } from '@/foundation/money'
import { isMobile } from '@/foundation/place/addressRules'
import type { Code } from '@/foundation/status/orderStates'
import { isCharged, isFamily, isFree, type ActivityWarehouse } from '../shared/activity'
import type { ActivityRegistration } from '../shared/activityRegistration'

const numbers = [1, 2, 3, 4, 5] as const
type Answer = `registrationValue${(typeof numbers)[number]}`

/** What has been entered; the counts matter only to a family's sign-up. */
export const newSignForm = () => ({
  realName: '',
  contactPhone: '',
  contactPhoneCode: '',
  adultCount: 1,
  childCount: 0,
  registrationValue1: '',
  registrationValue2: '',
  registrationValue3: '',
  registrationValue4: '',
  registrationValue5: '',
})
export type SignForm = ReturnType<typeof newSignForm>

export const isPaid = ({ registrationFeeType, adultFeeType, childFeeType }: ActivityWarehouse) =>
  [registrationFeeType, adultFeeType, childFeeType].some(isCharged)

/** Whether the sign-up goes through an order. The fee types of the other form may be left over from a draft. */
export function needsOrder(activity: ActivityWarehouse) {
  if (!isFamily(activity)) return isCharged(activity.registrationFeeType)
  return isPaid(activity) && !(isFree(activity.adultFeeType) && isFree(activity.childFeeType))
}

const costs = (type: Code, amount: Amount) => isCharged(type) && Number(amount) > 0

/** Whether a registration was paid for: a family may consist only of people who go free, if its children are known. */
export function hasPaid(
  activity: ActivityWarehouse,
  { childCount }: Pick<ActivityRegistration, 'childCount'>,
) {
  if (!isFamily(activity)) return costs(activity.registrationFeeType, activity.registrationFee)
  const { adultFeeType, adultFeeAmount, childFeeType, childFeeAmount } = activity
  return (
    costs(adultFeeType, adultFeeAmount) ||
    ((childCount == null || Number(childCount) > 0) && costs(childFeeType, childFeeAmount))
  )
}

/** The organiser's questions; each is answered in the field of its own number. */
export const questionsOf = (activity: ActivityWarehouse) =>
  numbers.flatMap((number) => {
    const text = activity[`registrationKey${number}`]
    return text ? [{ text, field: `registrationValue${number}` as Answer }] : []
  })

export const phoneFault = (phone: string) =>
  !phone ? '请输入手机号' : isMobile(phone) ? undefined : '请输入正确的手机号'

/** The first thing that is missing or wrong. */
export function formFault(activity: ActivityWarehouse, form: SignForm, needsCode: boolean) {
  if (!form.realName) return '请输入姓名'
  const fault = phoneFault(form.contactPhone)
  if (fault) return fault
  if (needsCode && !form.contactPhoneCode) return '请输入验证码'
  const open = questionsOf(activity).find(({ field }) => !form[field])
  return open && `请输入${open.text}`
}

export const headCount = (activity: ActivityWarehouse, { adultCount, childCount }: SignForm) =>
  isFamily(activity)
    ? { registrationGroupCount: adultCount + childCount, adultCount, childCount }
    : { registrationGroupCount: 1 }

export function registrationBody(activity: ActivityWarehouse, form: SignForm, inviterUserId: string) {
  const { realName, contactPhone, contactPhoneCode } = form
  const answers = numbers.map((number) => [`registrationValue${number}`, form[`registrationValue${number}`]])
  return {
    activityId: activity.id,
    realName,
    contactPhone,
    contactPhoneCode,
    inviterUserId,
    ...headCount(activity, form),
    ...(Object.fromEntries(answers) as Record<Answer, string>),
  }
}

/** 1 takes a place, 2 joins the waiting list. */
export const registrationTypeOf = (isStandBy?: boolean) => (isStandBy ? 2 : 1)
