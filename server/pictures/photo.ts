import { createCanvas, loadImage, type SKRSContext2D } from '@napi-rs/canvas'

type Paint = (pen: SKRSContext2D) => void

async function photo(width: number, height: number, paint: Paint) {
  const canvas = createCanvas(Math.round(width), Math.round(height))
  const pen = canvas.getContext('2d')
  pen.fillStyle = 'white'
  pen.fillRect(0, 0, width, height)
  paint(pen)
  return canvas.encode('jpeg', 88)
}

const taken = new Map<string, Promise<Buffer>>()

/** A photo of an SVG drawing: it is what a real image service sends, and phones show it without effort. */
export function photoOf(drawing: string) {
  const known = taken.get(drawing) ?? take(drawing)
  taken.set(drawing, known)
  return known
}

async function take(drawing: string) {
  const image = await loadImage(Buffer.from(drawing))
  // Small drawings are shown larger than they are drawn.
  const scale = image.width < 600 ? 1.5 : 1
  const [width, height] = [image.width * scale, image.height * scale]
  Object.assign(image, { width, height })
  return photo(width, height, (pen) => pen.drawImage(image, 0, 0, width, height))
}

/** The picture turned to the right; undefined when the bytes are none. */
export async function turned(picture: Buffer) {
  const image = await loadImage(picture).catch(() => undefined)
  if (!image) return undefined
  return photo(image.height, image.width, (pen) => {
    pen.translate(image.height, 0)
    pen.rotate(Math.PI / 2)
    pen.drawImage(image, 0, 0)
  })
}
