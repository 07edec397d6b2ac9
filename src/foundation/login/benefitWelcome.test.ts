// @vitest-environment happy-dom
import { beforeEach, expect, test, vi } from 'vitest'
import { setStorage } from '@/phone/storage'
import { benefitRequest } from '../request/benefitRequest'
import { store } from '../store'
import { loadBenefitWelcome } from './benefitWelcome'

vi.mock('../request/benefitRequest')
vi.mock('../store', () => ({ store: { loginStatus: true, setValue: vi.fn() } }))

const greeting = ['readingBenefitWelcome', { activityId: 'A' }]
let users = 0

function logIn() {
  setStorage('userId', `U${++users}`)
  Object.assign(store, { loginStatus: true })
}

beforeEach(() => {
  vi.clearAllMocks()
  vi.mocked(benefitRequest).mockResolvedValue({ show: true, activityId: 'A' })
  logIn()
})

test('a user is asked about once, and again only after a failure', async () => {
  vi.mocked(benefitRequest).mockRejectedValueOnce(new Error('请稍后重试'))
  await loadBenefitWelcome()
  await Promise.all([loadBenefitWelcome(), loadBenefitWelcome()])
  await loadBenefitWelcome()
  expect(benefitRequest).toHaveBeenCalledTimes(2)
  expect(store.setValue).toHaveBeenLastCalledWith(...greeting)
})

test.each([
  ['a log-out', () => Object.assign(store, { loginStatus: false })],
  ['a change of user', logIn],
])('an answer after %s greets nobody', async (_name, change) => {
  const asked = loadBenefitWelcome()
  change()
  await asked
  expect(store.setValue).not.toHaveBeenCalledWith(...greeting)
})
