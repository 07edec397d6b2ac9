import { expect, it } from 'vitest'
import { momentOf } from '@/foundation/format/dates'
import { formFault, hasPaid, needsOrder, newSignForm, registrationBody, type SignForm } from './signForm'
import { currentOf } from './signUpRequests'

const activity = { id: 'A', registrationForm: '1', registrationKey2: '学校', registrationKey4: '年级' }
const filled = {
  ...newSignForm(),
  realName: '林嘉',
  contactPhone: '13800000001',
  registrationValue2: '一中',
  registrationValue4: '高一',
}

it.each<[Partial<SignForm>, boolean, string | undefined]>([
  [{ realName: '', contactPhone: '' }, true, '请输入姓名'],
  [{ contactPhone: '' }, true, '请输入手机号'],
  [{ contactPhone: '12800000001' }, true, '请输入正确的手机号'],
  [{ registrationValue2: '' }, true, '请输入验证码'],
  [{ registrationValue4: '' }, false, '请输入年级'],
  [{}, false, undefined],
])('finds the first fault of %o', (changes, needsCode, fault) =>
  expect(formFault(activity, { ...filled, ...changes }, needsCode)).toBe(fault),
)

it('sends answers under their own numbers, and counts only for a family', () => {
  const alone = registrationBody(activity, filled, '')
  expect(alone).toMatchObject({
    registrationGroupCount: 1,
    registrationValue1: '',
    registrationValue4: '高一',
  })
  expect(alone).not.toHaveProperty('adultCount')
  expect(
    registrationBody({ ...activity, registrationForm: 2 }, { ...filled, childCount: 2 }, ''),
  ).toMatchObject({
    registrationGroupCount: 3,
    adultCount: 1,
    childCount: 2,
  })
})

it.each([
  [{ registrationForm: 1, registrationFeeType: '2' }, true],
  [{ registrationForm: 1, registrationFeeType: 1, childFeeType: 2 }, false],
  [{ registrationForm: '2', adultFeeType: 1, childFeeType: '2' }, true],
  [{ registrationForm: 2, adultFeeType: '1', childFeeType: '1' }, false],
])('%o needs an order: %s', (fees, needed) => expect(needsOrder({ id: 'A', ...fees })).toBe(needed))

const family = { registrationForm: '2', adultFeeType: '1', childFeeType: '2', childFeeAmount: '39.00' }
it.each([
  [{ registrationForm: 1, registrationFeeType: '2', registrationFee: '9.90' }, {}, true],
  [{ registrationForm: 1, registrationFeeType: 1, registrationFee: 9.9, childFeeType: 2 }, {}, false],
  [family, { childCount: 0 }, false],
  [family, { childCount: 1 }, true],
  [family, {}, true],
  [{ ...family, adultFeeType: 2, adultFeeAmount: 5 }, {}, true],
  [{ ...family, adultFeeType: 2, adultFeeAmount: 0 }, { childCount: 0 }, false],
])('%o with %o was paid for: %s', (fees, registration, paid) =>
  expect(hasPaid({ id: 'A', ...fees }, registration)).toBe(paid),
)

it.each([
  [29, 'promoted'],
  [31, undefined],
])('counts a place promoted %d minutes ago as %s', (minutes, id) => {
  const waitSuccessTime = '2025-03-08 10:00:00'
  const rows = [
    { id: 'cancelled', registrationStatus: '4' },
    { id: 'promoted', registrationStatus: '3', waitSuccessTime },
  ]
  expect(currentOf(rows, momentOf(waitSuccessTime) + minutes * 60_000)?.id).toBe(id)
})
