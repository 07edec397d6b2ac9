import { expect, test, vi } from 'vitest'
import { uploadPicture } from '@/foundation/request/uploads'
import { notice } from '@/runtime/overlays'
import { storedPhotos, uploadPhotos } from './studyPhotos'

vi.mock('./studyPlatform', () => ({}))
vi.mock('@/foundation/request/uploads', () => ({
  uploadPicture: vi.fn(async (path: string) => (path === 'broken' ? undefined : `id of ${path}`)),
}))

test('stored photos keep their ids, and the first failure ends the upload', async () => {
  const [stored] = storedPhotos('["old"]')
  expect(await uploadPhotos(['a', stored!, { url: 'b' }])).toEqual(['id of a', 'old', 'id of b'])
  expect(await uploadPhotos([stored!, 'broken', 'c'])).toBeUndefined()
  expect(notice.value?.text).toBe('第2张图片上传失败')
  expect(vi.mocked(uploadPicture).mock.calls.flat()).toEqual(['a', 'b', 'broken'])
})
