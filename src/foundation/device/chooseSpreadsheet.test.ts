import { expect, test, vi } from 'vitest'
import { chooseSpreadsheet } from './chooseSpreadsheet'

const phone = vi.hoisted(() => ({ platform: '', name: '' }))
vi.mock('@/phone/platform', () => ({
  get platform() {
    return phone.platform
  },
}))
vi.mock('@/phone/pictures', () => ({ chooseFiles: async () => [{ name: phone.name }] }))
vi.mock('@/runtime/overlays', () => ({ showToast: vi.fn() }))

test.each([
  ['ios', '名单.XLSX', true],
  ['android', '名单.xls', true],
  ['android', '名单.XLSX', false],
  ['android', '名单.pdf', false],
])('%s and %s', async (platform, name, taken) => {
  Object.assign(phone, { platform, name })
  expect((await chooseSpreadsheet())?.name).toBe(taken ? name : undefined)
})
