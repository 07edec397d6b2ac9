import { expect, test } from 'vitest'
import type { ActivityWarehouse } from '../shared/activity'
import {
  chooseDeadline,
  chooseEnd,
  chooseForm,
  chooseStart,
  dialogFault,
  formOf,
  lateQuestion,
  publishFault,
  requestOf,
  type ActiveKey,
  type ActivityForm,
} from './activityForm'
import { cutExcess, saveFault, type Content } from './blocks/blockRules'

const source: ActivityWarehouse = {
  id: 'A',
  status: 3,
  activityName: '共读',
  province: '山东省',
  address: '泉城路',
  activityTime: '2025-09-30 10:00:00',
  activityEndTime: '2025-09-30 12:00:00',
  activityDuration: 7200,
  registrationDeadline: '2025-09-29 10:00:00',
  contactPhone: '13900000001',
  promotionImage: 'a,,b',
  registrationForm: 1,
  maxRegistrationCount: 10,
  registrationFeeType: 2,
  registrationFee: 0,
  signInType: 1,
  registrationKey2: '年龄',
  registrationKey4: '学校',
}
const form = (changes: Partial<ActivityForm> = {}) => ({ ...formOf(source), ...changes })
const family = { registrationForm: '2', adultFeeType: '1', childFeeType: '2', childFeeAmount: '5' }

test.each([
  ['2025-09-30 20:00', '2025-09-30 20:00'],
  ['2025-10-01 10:00', '2025-10-01 10:00'],
  ['2025-10-02 10:00', '2025-10-01 10:00'],
])('at 15:00 on 30 September the start %s proposes the deadline %s', (start, registrationDeadline) => {
  const edited = form()
  chooseStart(edited, start, new Date(2025, 8, 30, 15).getTime())
  expect(edited).toMatchObject({ registrationDeadline, activityEndTime: '', activityDuration: '' })
})

test.each([
  ['2025-10-30 10:00', undefined, '2025-10-30 10:00', '2592000'],
  ['2025-10-30 10:01', '活动时长不能超过30天', '2025-09-30 10:00', '0'],
  ['2025-09-30 09:59', '活动结束时间不能早于活动开始时间', '2025-09-30 10:00', '0'],
])('the end %s', (end, refusal, activityEndTime, activityDuration) => {
  const edited = form()
  expect(chooseEnd(edited, end)).toBe(refusal)
  expect(edited).toMatchObject({ activityEndTime, activityDuration })
})

test('a deadline after the start becomes the start', () => {
  const edited = form()
  expect(chooseDeadline(edited, '2025-09-30 10:01')).toBeTruthy()
  expect(edited.registrationDeadline).toBe('2025-09-30 10:00')
})

test.each<[Partial<ActivityForm>, string | undefined]>([
  [{}, undefined],
  [{ registrationFee: '' }, '请输入报名费用'],
  [{ registrationFee: '-1' }, '请输入报名费用'],
  [{ activityDuration: '0', contactPhone: '' }, '请输入活动时长'],
  [{ contactPhone: '12900000001' }, '请输入正确的联系电话'],
  [{ ...family, childFeeType: '' }, '请设置报名费用'],
  [{ signInType: '' }, '请设置现场签到'],
  [{ registrationForm: '3', signInType: '', maxRegistrationCount: '' }, undefined],
])('publishing with %j', (changes, fault) => expect(publishFault(form(changes))).toBe(fault))

test.each([
  ['2025-09-28 10:00', '1', undefined],
  ['2025-09-29 11:00', '1', '报名截止时间已过，确定发布？'],
  ['2025-09-29 11:00', '3', undefined],
  ['2025-09-30 12:01', '3', '活动结束时间已过，确定发布？'],
])('publishing at %s with the registration form %s asks %s', (now, registrationForm, question) =>
  expect(lateQuestion(form({ registrationForm }), Date.parse(now))).toBe(question),
)

test.each<[ActiveKey, Partial<ActivityForm>, string | undefined]>([
  ['activityName', { activityName: '书'.repeat(30) }, undefined],
  ['activityName', { activityName: '书'.repeat(31) }, '活动名称不能超过30个字'],
  ['registrationFee', { registrationFee: '99999' }, undefined],
  ['registrationFee', { registrationFee: '99999.5' }, '报名费用需小于等于99999'],
  ['registrationFee', { ...family, childFeeAmount: '-5' }, '请输入每个家庭孩子报名费'],
  ['maxRegistrationCount', { maxRegistrationCount: '1000' }, '报名人数需大于等于2人且小于等于999人'],
  ['maxRegistrationCount', { maxRegistrationCount: '4' }, '最多报名人数不能小于已报名人数'],
  ['maxRegistrationCount', { maxRegistrationCount: '5' }, undefined],
  ['maxRegistrationCount', { ...family, maxAdultCount: '0' }, '每个家庭大人限制需大于等于1且小于等于999'],
])('the dialog %s with %j and five registered', (key, changes, fault) =>
  expect(dialogFault(key, form(changes), 5)).toBe(fault),
)

test('a copy is new, a draft clears removed questions, and an edit leaves the locked fields alone', () => {
  const saving = { source, warehouseCode: '' }
  const copy = requestOf(form(family), { ...saving, mode: 'copy' })
  expect(copy).toMatchObject({
    id: '',
    status: '2',
    activityOwnerType: '2',
    registrationFeeType: 2,
    promotionImage: 'a,b',
  })
  expect(copy).toMatchObject({
    registrationKey1: '年龄',
    activityTime: source.activityTime,
    activityIntroduction: '[]',
  })
  expect(copy).not.toHaveProperty('registrationKey3')

  const draft = requestOf(form({ questions: ['学校'] }), { ...saving, mode: 'draft', asDraft: true })
  expect(draft).toMatchObject({
    id: 'A',
    status: '1',
    registrationKey1: '学校',
    registrationKey2: '',
    registrationKey5: '',
  })

  const edit = requestOf(form(), { source, mode: 'edit', warehouseCode: '001' })
  expect(edit).toMatchObject({
    status: '3',
    warehouseCode: '001',
    registrationKey2: '年龄',
    registrationKey4: '学校',
  })
  expect(Object.keys(edit).filter((name) => /Fee|Form|signIn|Adult|Child/.test(name))).toEqual([])
})

test('without registration nothing of the earlier form is sent', () => {
  const edited = form(family)
  chooseForm(edited, '3')
  const body = requestOf(edited, { mode: 'new', warehouseCode: '' })
  expect(body).toMatchObject({
    registrationForm: 3,
    registrationFeeType: 1,
    maxRegistrationCount: '',
    childFeeAmount: '',
  })
  expect(body).not.toHaveProperty('registrationKey1')
})

test('typing stops at the limit, and what could be typed can be saved', () => {
  const blocks: Content[] = [
    { type: 'text', value: '一二三四' },
    { type: 'image', value: 'picture' },
    { type: 'text', value: '五六' },
  ]
  expect(cutExcess(blocks, blocks[0]!, 5)).toBe(true)
  expect(blocks[0]!.value).toBe('一二三')
  expect(saveFault(blocks, { maxTotalLength: 5, pictures: 1, emptyText: '' })).toBeUndefined()
})
