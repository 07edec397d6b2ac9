import { expect, test, vi } from 'vitest'
import { getData } from '@/foundation/request'
import { store } from '@/foundation/store'
import { useWarehouseList } from './useNearbyPavilions'

vi.mock('@/foundation/request', async (original) => ({ ...(await original<object>()), getData: vi.fn() }))

test('while the answer for a new place hangs, the pavilions near the last one show', async () => {
  const answers: ((names: string) => Promise<void>)[] = []
  vi.mocked(getData).mockImplementation(
    () =>
      new Promise((resolve) => {
        answers.push(async (names) => {
          resolve({ resultCode: '000000', data: [...names].map((warehouseCode) => ({ warehouseCode })) })
          await new Promise((done) => setTimeout(done))
        })
      }),
  )
  const { shuge, shugeLoaded, getWarehouseList } = useWarehouseList()
  const shown = () => shuge.value.map(({ warehouseCode }) => warehouseCode).join('')
  store.setValue('userPosition', { latitude: 36.66, longitude: 117.03 })
  void getWarehouseList()
  await Promise.resolve()
  store.setValue('userPosition', { latitude: 36.65, longitude: 117.11 })
  await vi.waitFor(() => expect(answers).toHaveLength(2))
  const [last, next] = answers

  await last!('ABC')
  expect([shown(), shugeLoaded.value]).toEqual(['ABC', false])
  await next!('DEF')
  expect([shown(), shugeLoaded.value]).toEqual(['DEF', false])
  // First comes the nearest one for members.
  await answers.at(-1)!('X')
  expect([shown(), shugeLoaded.value]).toEqual(['XDEF', true])
})
