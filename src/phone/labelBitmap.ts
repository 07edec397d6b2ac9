/** Places and sizes on a label are millimetres. */
interface Box {
  x: number
  y: number
  width: number
  height: number
  /** Degrees, clockwise around the top left corner. */
  rotate: number
}

export interface LabelImage extends Box {
  /** Base64, without a prefix. */
  imageData: string
}

/** One line, from the top left corner of its box. */
export interface LabelText extends Box {
  value: string
  fontSize: number
}

export interface Label {
  width: number
  height: number
  elements: (LabelImage | LabelText)[]
}

/** A print head of 203 dpi. */
const dotsPerMillimetre = 8
const typeface = '"PingFang SC", "Noto Sans CJK SC", Roboto, sans-serif'

async function pictureOf(imageData: string) {
  const picture = new Image()
  picture.src = `data:image/png;base64,${imageData}`
  await picture.decode()
  return picture
}

/** A thermal head knows no grey. */
function toBlackAndWhite(pen: CanvasRenderingContext2D) {
  const pixels = pen.getImageData(0, 0, pen.canvas.width, pen.canvas.height)
  const { data } = pixels
  for (let at = 0; at < data.length; at += 4)
    data.fill(data[at]! + data[at + 1]! + data[at + 2]! < 3 * 128 ? 0 : 255, at, at + 3)
  pen.putImageData(pixels, 0, 0)
}

/** The label with one pixel for each dot of the printer. Rejects when a picture can't be read. */
export async function labelBitmap({ width, height, elements }: Label) {
  const dots = (length: number) => Math.round(length * dotsPerMillimetre)
  const canvas = Object.assign(document.createElement('canvas'), { width: dots(width), height: dots(height) })
  const pen = canvas.getContext('2d', { willReadFrequently: true })!
  pen.fillStyle = 'white'
  pen.fillRect(0, 0, canvas.width, canvas.height)
  pen.fillStyle = 'black'
  pen.textBaseline = 'top'
  pen.imageSmoothingQuality = 'high'

  for (const element of elements) {
    pen.resetTransform()
    pen.translate(dots(element.x), dots(element.y))
    pen.rotate((element.rotate * Math.PI) / 180)
    if ('imageData' in element) {
      pen.drawImage(await pictureOf(element.imageData), 0, 0, dots(element.width), dots(element.height))
    } else {
      pen.font = `500 ${dots(element.fontSize)}px ${typeface}`
      // A box may reach beyond the paper; a long text is narrowed rather than cut off there.
      pen.fillText(element.value, 0, 0, dots(Math.min(element.width, width - element.x - 1)))
    }
  }
  toBlackAndWhite(pen)
  return canvas
}
