import { beforeEach, expect, test, vi } from 'vitest'
import { store } from '../store'
import { appscrope, forgetInvitationCode } from './shareCode'

const { user, getliu, removed } = vi.hoisted(() => ({
  user: { shareBookNo: '' },
  getliu: vi.fn(),
  removed: [] as string[],
}))
vi.mock('../request', () => ({ getliu }))
vi.mock('@/phone/storage', () => ({ getStorage: () => user }))
vi.mock('@/phone/localFiles', () => ({ removeLocalFile: (path: string) => removed.push(path) }))
// The file's path is the scene that was asked for.
vi.mock('@/phone/pictures', () => ({ saveDataPicture: async (data: string) => atob(data.split(',')[1]!) }))

beforeEach(async () => {
  await forgetInvitationCode()
  removed.length = 0
  user.shareBookNo = 'A'
  getliu.mockReset().mockImplementation(async (_, { scene }) => new TextEncoder().encode(scene).buffer)
})

test('the code is fetched once for a user, and again after a failure', async () => {
  getliu.mockResolvedValueOnce(undefined)
  expect(await appscrope()).toBeUndefined()
  expect(await Promise.all([appscrope(), appscrope()])).toEqual(['Astate0', 'Astate0'])
  expect(getliu).toHaveBeenCalledTimes(2)
})

test('the next user never gets the code of the previous one', async () => {
  await appscrope()
  user.shareBookNo = 'B'
  expect(await appscrope()).toBe('Bstate0')
  expect(store.AppfilePathf).toBe('Bstate0')
  expect(removed).toEqual(['Astate0'])
})

test('a code that arrives after the log-out is dropped', async () => {
  const late = appscrope()
  forgetInvitationCode()
  expect(await late).toBeUndefined()
  expect(store.AppfilePathf).toBe('')
})
