import { expect, it } from 'vitest'
import { toGcj02 } from './gcj02'

it.each([
  ['上海', 31.1774276, 121.5272106, 31.17530398364597, 121.531541859215],
  ['深圳', 22.543847, 113.912316, 22.540796131694766, 113.9171764808363],
  ['北京', 39.911954, 116.377817, 39.91334545536069, 116.38404722455657],
  ['Paris', 48.8584, 2.2945, 48.8584, 2.2945],
])('gives the place in %s as Chinese maps have it', (_city, latitude, longitude, north, east) => {
  const place = toGcj02(latitude, longitude)
  expect(place.latitude).toBeCloseTo(north, 6)
  expect(place.longitude).toBeCloseTo(east, 6)
})
