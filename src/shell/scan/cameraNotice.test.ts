// @vitest-environment happy-dom
import { createPinia } from 'pinia'
import { createApp } from 'vue'
import { expect, it, vi } from 'vitest'
import { requestPermission } from '@/phone/permissions'
import CameraNotice from './cameraNotice.vue'

const request = vi.hoisted(() => vi.fn())
vi.mock('@/phone/platform', async (original) => ({ ...(await original<object>()), platform: 'android' }))
vi.mock('@/phone/native/phoneAccess', () => ({ phoneAccess: { request } }))

it.each([
  ['android.permission.CAMERA', true, () => ({ answer: 'refused' })],
  ['android.permission.CAMERA', true, () => Promise.reject(new Error('No activity'))],
  ['android.permission.CALL_PHONE', false, () => ({ answer: 'granted' })],
] as const)('while Android asks for %s the notice shows: %s; never afterwards', async (asked, shows, end) => {
  const host = document.createElement('div')
  const app = createApp(CameraNotice).use(createPinia())
  app.mount(host)
  let shown: boolean | undefined
  request.mockImplementation(async () => {
    await new Promise((resolve) => setTimeout(resolve))
    shown = host.textContent.includes('相机权限使用说明')
    return end()
  })

  await requestPermission(asked).catch(() => undefined)
  expect(shown).toBe(shows)
  await vi.waitFor(() => expect(host.textContent).toBe(''))
  app.unmount()
})
