import { expect, test, vi } from 'vitest'
import { isLost } from '@/foundation/request'
import { replyOf } from '../directRequest'
import { request, uploadImage } from './organizeAdminClient'

const { pickPictures } = vi.hoisted(() => ({ pickPictures: vi.fn() }))
vi.mock('@/foundation/device/pickPictures', () => ({ pickPictures }))
vi.mock('@/runtime/pages', () => ({}))
vi.mock('@/phone/files', () => ({ readLocal: async () => new Blob(['picture']) }))

/** Without a status there is no answer. */
function answer(status?: number, body?: object) {
  vi.stubGlobal('fetch', async () => {
    if (!status) throw new TypeError('Failed to fetch')
    return new Response(JSON.stringify(body), { status })
  })
}

const outcome = (call: Promise<unknown>) => call.catch((error: Error) => error.message)
const stored = { resultCode: '000000', data: { imageId: 'I1' } }

test.each([
  [201, { resultCode: '000000', data: 7 }, 7],
  [200, { resultCode: '000000' }, undefined],
  [200, { resultCode: '999999', resultDes: '' }, '请求失败，请重试'],
  [500, { resultCode: '000000', resultDes: '系统繁忙' }, '系统繁忙'],
  [404, undefined, '请求失败，请重试'],
  [undefined, undefined, '网络异常，请重试'],
])('a request answered with %s and %j gives %s', async (status, body, expected) => {
  answer(status, body)
  expect(await outcome(request('/applet/organizePage/query'))).toBe(expected)
})

test.each([
  [200, undefined, true],
  [502, { message: 'Bad gateway' }, true],
  [undefined, undefined, true],
  [401, undefined, false],
  [500, { resultCode: '999999', resultDes: '系统繁忙' }, false],
])('a change answered with %s and %j may have been made: %s', async (status, body, lost) => {
  answer(status, body)
  const reply = await replyOf(request('/applet/organizeBanner/add', {}, 'POST'))
  expect([isLost(reply), reply.resultDes === '网络异常，请重试']).toEqual([lost, lost])
})

test.each([
  [5242880, 200, stored, 'I1'],
  [5242881, 200, stored, '图片不能超过 5MB'],
  [undefined, 200, stored, undefined],
  [1, 200, { resultCode: '000000' }, '图片上传失败'],
  [1, undefined, undefined, '图片上传失败，请重试'],
])('a picture of %s bytes answered with %s and %j gives %s', async (size, status, body, expected) => {
  pickPictures.mockResolvedValue(size ? [{ path: 'a.png', size }] : [])
  answer(status, body)
  expect(await outcome(uploadImage())).toBe(expected)
})
