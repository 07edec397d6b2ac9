import { crc32 } from 'node:zlib'
import { expect, test } from 'vitest'
import { addPngAigcMetadata, createExcerptMetadata } from './aigcLabel'

function chunk(type: string, data = '') {
  const bytes = Buffer.alloc(data.length + 12)
  bytes.writeUInt32BE(data.length)
  bytes.write(type + data, 4, 'latin1')
  bytes.writeUInt32BE(crc32(bytes.subarray(4, -4)), data.length + 8)
  return bytes
}

const png = (...pieces: Buffer[]) => Buffer.concat([Buffer.from('89504e470d0a1a0a', 'hex'), ...pieces])
const header = chunk('IHDR', '0123456789abc')
const end = chunk('IEND')

test('the label replaces an older one, stands before the end and is plain ASCII', () => {
  const other = chunk('tEXt', 'AIGCx\0kept')
  const before = png(header, chunk('tEXt', 'AIGC\0{}'), other, end, Buffer.from('trailing bytes'))
  const label = chunk(
    'tEXt',
    'AIGC\0{"Label":"1","ContentProducer":"Quenmark","ProduceID":"\\u751f7","ReservedCode1":"",' +
      '"ContentPropagator":"Quenmark","PropagateID":"\\u751f7","ReservedCode2":""}',
  )
  const after = addPngAigcMetadata(before, createExcerptMetadata('生7'))
  expect(Buffer.from(after)).toEqual(png(header, other, label, end))
})

test.each([
  ['需要PNG文件', Buffer.alloc(40, 0xff)],
  ['需要PNG文件', png()],
  ['PNG数据不完整', png(header.subarray(0, 20))],
  ['PNG缺少结束块', png(header)],
])('a broken file is refused: %s', (message, bytes) => {
  expect(() => addPngAigcMetadata(bytes, createExcerptMetadata())).toThrow(message)
})

test('a picture without a task gets one id of its own', () => {
  const { ProduceID, PropagateID } = createExcerptMetadata('')
  expect(ProduceID).toMatch(/^app-\d+-[\da-z]+$/)
  expect(PropagateID).toBe(ProduceID)
})
