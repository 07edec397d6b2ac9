// A generated picture carries two labels: a badge that people see, and a record in its PNG file.
import { readLocal } from '@/phone/files'
import { fileAddress } from '@/phone/localFiles'

export const AI_EXCERPT_LABEL = 'AI生成'

const producer = 'Quenmark'
const signature = [0x89, 0x50, 0x4e, 0x47, 0x0d, 0x0a, 0x1a, 0x0a]
const keyword = 'AIGC\0'

const uniqueName = () => `${Date.now()}-${Math.random().toString(36).slice(2)}`

export function drawExcerptLabel(context: CanvasRenderingContext2D, width: number, height: number) {
  const size = Math.max(12, Math.round(0.033 * width))
  const inset = Math.round(0.6 * size)
  const left = width - 4.5 * size - inset
  const top = height - 2 * size - inset
  context.fillStyle = 'rgba(0,0,0,0.72)'
  context.fillRect(left, top, 4.5 * size, 2 * size)
  context.font = `${size}px sans-serif`
  context.fillStyle = '#ffffff'
  context.textAlign = 'left'
  context.fillText(AI_EXCERPT_LABEL, left + inset, top + 1.4 * size)
}

export function createExcerptMetadata(contentId?: string | number | null) {
  const id = String(contentId ?? '') || `app-${uniqueName()}`
  return {
    Label: '1',
    ContentProducer: producer,
    ProduceID: id,
    ReservedCode1: '',
    ContentPropagator: producer,
    PropagateID: id,
    ReservedCode2: '',
  }
}

export type AigcMetadata = ReturnType<typeof createExcerptMetadata>

function crc32(bytes: Uint8Array) {
  let crc = ~0
  for (const byte of bytes) {
    crc ^= byte
    for (let bit = 0; bit < 8; bit++) crc = (crc >>> 1) ^ (crc & 1 ? 0xedb88320 : 0)
  }
  return ~crc >>> 0
}

function labelChunk(metadata: AigcMetadata) {
  // A tEXt chunk holds one byte for each character.
  const json = JSON.stringify(metadata).replace(
    /[\u007f-\uffff]/g,
    (unit) => `\\u${unit.charCodeAt(0).toString(16).padStart(4, '0')}`,
  )
  const content = new TextEncoder().encode(`tEXt${keyword}${json}`)
  const chunk = new Uint8Array(content.length + 8)
  const view = new DataView(chunk.buffer)
  view.setUint32(0, content.length - 4)
  chunk.set(content, 4)
  view.setUint32(content.length + 4, crc32(content))
  return chunk
}

function joined(pieces: Uint8Array[]) {
  const all = new Uint8Array(pieces.reduce((length, piece) => length + piece.length, 0))
  let at = 0
  for (const piece of pieces) {
    all.set(piece, at)
    at += piece.length
  }
  return all
}

/** The PNG with the label as its last chunk but the end; an earlier label is dropped. */
export function addPngAigcMetadata(png: Uint8Array, metadata: AigcMetadata) {
  if (png.length < 20 || signature.some((byte, at) => png[at] !== byte)) throw new Error('需要PNG文件')
  const view = new DataView(png.buffer, png.byteOffset, png.length)
  const pieces = [png.subarray(0, 8)]
  for (let at = 8; png.length - at >= 12;) {
    const end = at + 12 + view.getUint32(at)
    if (end > png.length) throw new Error('PNG数据不完整')
    const chunk = png.subarray(at, end)
    const head = String.fromCharCode(...chunk.subarray(4, -4).subarray(0, 4 + keyword.length))
    if (head.startsWith('IEND')) return joined([...pieces, labelChunk(metadata), chunk])
    if (head !== `tEXt${keyword}`) pieces.push(chunk)
    at = end
  }
  throw new Error('PNG缺少结束块')
}

/** Writes a labelled copy of a local PNG file and resolves with its path. */
export async function labelExcerptPng(path: string, metadata: AigcMetadata) {
  const bytes = addPngAigcMetadata(new Uint8Array(await (await readLocal(path)).arrayBuffer()), metadata)
  const copy = fileAddress(new Blob([bytes], { type: 'image/png' }), `excerpt-ai-${uniqueName()}.png`)
  if ((await readLocal(copy)).size !== bytes.length) throw new Error('标识文件写入不完整')
  return copy
}
