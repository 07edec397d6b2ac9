/*
 * Checks what the album's savers tell the user and resolve with when saving fails, and the day on
 * which a code expires. Mocks of the phone and the overlays take their answers from one shared
 * `phone` object and log texts and titles in `said`, so a case sets `phone`, saves, then compares
 * the log.
 */
import { afterEach, beforeEach, expect, onTestFinished, test, vi } from 'vitest'
import { getExpireDate } from './activityCode'
import { saveDialogCard, savePictureCard, savePosterCard } from './album'

/**
 * The vi.mock calls are lifted above the imports, so what their factories use has to be lifted
 * too.
 */
const phone = vi.hoisted(() => ({
  saves: [] as boolean[],
  permission: '',
  /** iOS's answers by kind of access; undefined on Android. */
  ios: undefined as Record<string, number> | undefined,
  agrees: true,
  said: [] as string[],
}))
vi.mock('@/phone/pictures', () => ({
  async savePicture(_: string, saved: () => unknown, failed: () => unknown) {
    // Each attempt takes the next answer; an empty queue counts as a failure.
    const isSaved = phone.saves.shift() ?? false
    await (isSaved ? saved() : failed())
    return isSaved
  },
}))
vi.mock('@/phone/permissions', () => ({
  accessStatus: async (kind: string) => phone.ios?.[kind],
  requestPermission: async () => phone.permission,
  locationServicesOn: vi.fn(),
  openAppSettings: async () => true,
}))
vi.mock('@/runtime/overlays', () => ({
  showToast: (text: string) => phone.said.push(text),
  // push returns the new length, never 0, so the dialog's answer is `agrees`.
  showModal: async ({ title }: { title: string }) => phone.said.push(title) && phone.agrees,
}))
vi.mock('@/runtime/pages', () => ({}))

beforeEach(() => void (phone.said = []))
afterEach(() => vi.useRealTimers())

const withRetry = (path: string) => savePictureCard(path, { retry: true })

test.each([
  [saveDialogCard, [false], 'granted', true, ['图片保存失败']],
  [saveDialogCard, [false], 'refused', true, ['提示']],
  [savePosterCard, [false], 'granted', false, ['保存图片至相册', '获取相册权限失败']],
  [savePosterCard, [false], 'granted', true, ['保存图片至相册', '请重新点击下载原图']],
  [savePosterCard, [false], 'refusedForGood', true, ['保存图片至相册', '相册未权限']],
  [withRetry, [false, true], 'refused', true, ['图片保存成功']],
  [withRetry, [false, false], 'granted', true, ['请重新点击保存到相册']],
])('when the album refuses (%#)', async (save, saves, permission, agrees, said) => {
  // Copied because the mock shifts answers out, while the row's last one is still needed as the
  // expected result.
  Object.assign(phone, { saves: [...saves], permission, agrees })
  expect(await save('blob:card')).toBe(saves.at(-1))
  expect(phone.said).toEqual(said)
})

test.each([
  [saveDialogCard, '提示'],
  [savePictureCard, '“Pagora”申请调用您的相册存储权限'],
])('iOS asks for saving alone, and a refusal leads to the settings (%#)', async (save, title) => {
  onTestFinished(() => void (phone.ios = undefined))
  Object.assign(phone, { saves: [false], ios: { photoLibrary: 0, photoAdding: 2 }, agrees: false })
  expect(await save('blob:card')).toBe(false)
  expect(phone.said).toEqual([title])
})

// 1 February 2024 plus 30 days is 2 March, as that February has 29 days.
test.each([
  [new Date(2024, 11, 15), '2025-01-14'],
  [new Date(2024, 1, 1), '2024-03-02'],
])('a code made on %s lasts until %s', (today, last) => {
  vi.useFakeTimers({ now: today })
  expect(getExpireDate()).toBe(last)
})
