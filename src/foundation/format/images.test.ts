import { expect, test } from 'vitest'
import { dataAddress, imageAddress, imageAddresses, imgHttp } from './images'

test.each([
  ['an id', 'a1', [imgHttp() + 'a1']],
  ['ids joined by commas', 'a1, b2,', [imgHttp() + 'a1', imgHttp() + 'b2']],
  ['a list', ['a1', null, '', 7], [imgHttp() + 'a1', imgHttp() + '7']],
  ['a list as text', '["a1","/b.png"]', [imgHttp() + 'a1', '/b.png']],
  ['a list that was cut off', '["a1",', []],
  ['addresses', 'https://x/y.png', ['https://x/y.png']],
  ['a picture as text, commas and all', 'data:image/png;base64,AA==', ['data:image/png;base64,AA==']],
  ['a local file', 'blob:http://x/1#a%2Cb.jpg', ['blob:http://x/1#a%2Cb.jpg']],
  ['an id that would change the address', 'a&x=1', [imgHttp() + 'a%26x%3D1']],
  ['nothing', undefined, []],
])('%s', (_, value, addresses) => {
  expect(imageAddresses(value)).toEqual(addresses)
  expect(imageAddress(value)).toBe(addresses[0] ?? '')
})

test('large pictures become data addresses too', () => {
  const bytes = new Uint8Array(99_999).fill(255)
  expect(dataAddress(bytes.buffer, 'image/jpg')).toBe(`data:image/jpg;base64,${'/'.repeat(133_332)}`)
})
