// @vitest-environment happy-dom
import { expect, test, vi } from 'vitest'
import { usePickupDistance } from './usePickupDistance'

const phone = vi.hoisted(() => ({ answer: '' }))
const asked = vi.hoisted(() => [] as string[])
vi.mock('@/phone/permissions', () => ({
  isGranted: async () => false,
  locationAccess: async () => 'denied',
  requestPermission: async () => phone.answer,
  accessStatus: async () => undefined,
  openAppSettings: async () => true,
  locationServicesOn: async () => true,
}))
vi.mock('@/runtime/overlays', () => ({
  showModal: async ({ title }: { title: string }) => {
    asked.push(title)
    return title === '定位权限说明'
  },
}))
vi.mock('@/runtime/pages', () => ({ onUnload: () => {} }))

test.each([
  ['refused', ['定位权限说明', '定位授权']],
  ['refusedForGood', ['定位权限说明', '需要使用系统权限']],
])('after a tap a permission that is %s leads to the settings with one question', async (answer, titles) => {
  phone.answer = answer
  asked.length = 0
  const { locate, state } = usePickupDistance({ dialog: { title: '定位授权' } })
  await locate()
  expect(asked).toEqual(titles)
  expect(state.value).toBe('denied')
})
