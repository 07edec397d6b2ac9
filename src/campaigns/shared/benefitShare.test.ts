import { expect, test, vi } from 'vitest'
import { compressPicture, fileSize } from '@/phone/pictures'
import { share } from '@/phone/sharing'
import { isWechatInstalled } from '@/phone/system'
import {
  coverFailed,
  prepareNativeBenefitCover,
  registerBenefitShareRenderer,
  shareBenefitTimeline,
} from './benefitShare'

vi.mock('@/phone/pictures')
vi.mock('@/phone/localFiles')
vi.mock('@/phone/sharing')
vi.mock('@/phone/system')

test.each([
  ['small', [28_672], 'small'],
  ['large', [90_000, 28_000], 'large at 0.8'],
  ['huge', [900_000, 28_673, 20_000], 'huge at 0.6'],
  ['noisy', [900_000, 80_000, 40_000], coverFailed],
  ['empty', [0], coverFailed],
])('the thumbnail of a %s picture with the sizes %j: %s', async (source, sizes, outcome) => {
  vi.mocked(fileSize).mockImplementation(async () => sizes.shift()!)
  vi.mocked(compressPicture).mockImplementation(async (path, _longest, quality) => `${path} at ${quality}`)
  expect(await prepareNativeBenefitCover(source).catch((error: Error) => error.message)).toBe(outcome)
})

test('without WeChat nothing counts as shared', async () => {
  vi.mocked(isWechatInstalled).mockResolvedValue(false)
  registerBenefitShareRenderer(
    async () => 'cover',
    async () => ({ timeline: '' }),
  )
  const started = vi.fn()
  await expect(shareBenefitTimeline(started)).rejects.toThrow('请先安装微信')
  expect(started).not.toHaveBeenCalled()
  expect(share).not.toHaveBeenCalled()
})
