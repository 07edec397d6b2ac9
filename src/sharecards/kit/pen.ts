import { fileAddress } from '@/phone/localFiles'
import type { Picture } from './pictures'
import { breakTextLines, type Measure, type Words } from './wrapping'

export interface TextStyle {
  size: number
  weight?: 400 | 500 | 600 | 700
  color?: string
  align?: CanvasTextAlign
  /** A wider text is squeezed. */
  maxWidth?: number
}

export interface BoxStyle {
  radius?: number
  /** Colour and width of the outline. */
  outline?: [color: string, width: number]
  shadow?: { x?: number; y?: number; blur: number; color: string }
}

type Fill = string | CanvasGradient

const family = '-apple-system, "PingFang SC", "Noto Sans CJK SC", Roboto, sans-serif'
const fontOf = ({ size, weight = 400 }: TextStyle) => `${weight} ${size}px ${family}`

let ruler: CanvasRenderingContext2D | undefined

/** Measures texts in a style; needs no card, so that a card's height can follow its text. */
export const measure =
  (style: TextStyle): Measure =>
  (text) => {
    ruler ??= document.createElement('canvas').getContext('2d')!
    ruler.font = fontOf(style)
    return ruler.measureText(text).width
  }

/**
 * Draws in the card's own units; a text stands on its baseline. No call leaves a style behind for the next one.
 * A picture that is undefined is left out.
 */
export class Pen {
  constructor(
    readonly context: CanvasRenderingContext2D,
    readonly width: number,
    readonly height: number,
  ) {}

  /** Runs `draw` with the bare context and restores its state. */
  with(draw: (context: CanvasRenderingContext2D) => void) {
    this.context.save()
    this.context.beginPath()
    draw(this.context)
    this.context.restore()
  }

  /** Returns the text's width. */
  text(words: Words, x: number, y: number, style: TextStyle) {
    const text = String(words ?? '')
    this.with((context) => {
      context.font = fontOf(style)
      context.fillStyle = style.color ?? '#000'
      context.textAlign = style.align ?? 'left'
      context.fillText(text, x, y, style.maxWidth)
    })
    return Math.min(measure(style)(text), style.maxWidth ?? Infinity)
  }

  /** Lines one below the other, `step` apart. */
  lines(lines: readonly string[], x: number, y: number, step: number, style: TextStyle) {
    lines.forEach((line, index) => this.text(line, x, y + index * step, style))
  }

  /** Wraps a text at `width` into at most `most` lines and returns how many it has drawn. */
  paragraph(words: Words, x: number, y: number, style: TextStyle, { width = 0, most = 1, step = 20 }) {
    const lines = breakTextLines(words, width, measure(style), most)
    this.lines(lines, x, y, step, { maxWidth: width, ...style })
    return lines.length
  }

  ground(fill: Fill) {
    this.box(0, 0, this.width, this.height, fill)
  }

  box(x: number, y: number, width: number, height: number, fill: Fill, style: BoxStyle = {}) {
    const { radius = 0, outline, shadow } = style
    this.with((context) => {
      context.roundRect(x, y, width, height, radius)
      if (shadow) {
        // Shadows are given in pixels of the file, whatever the scale.
        const scale = context.getTransform().a
        context.shadowOffsetX = (shadow.x ?? 0) * scale
        context.shadowOffsetY = (shadow.y ?? 0) * scale
        context.shadowBlur = shadow.blur * scale
        context.shadowColor = shadow.color
      }
      context.fillStyle = fill
      context.fill()
      if (!outline) return
      context.shadowColor = 'transparent'
      context.strokeStyle = outline[0]
      context.lineWidth = outline[1]
      context.stroke()
    })
  }

  /** A disc around its centre. */
  disc(x: number, y: number, radius: number, fill: Fill, style: BoxStyle = {}) {
    this.box(x - radius, y - radius, 2 * radius, 2 * radius, fill, { ...style, radius })
  }

  rule(fromX: number, fromY: number, toX: number, toY: number, color: string, width = 0.5) {
    this.with((context) => {
      context.moveTo(fromX, fromY)
      context.lineTo(toX, toY)
      context.strokeStyle = color
      context.lineWidth = width
      context.stroke()
    })
  }

  /** Fills an SVG path, moved to (x, y) and enlarged by `scale`. */
  shape(path: string, x: number, y: number, fill: Fill, scale = 1) {
    this.with((context) => {
      context.translate(x, y)
      context.scale(scale, scale)
      context.fillStyle = fill
      context.fill(new Path2D(path))
    })
  }

  /** Colours evenly spread from top to bottom. */
  gradient(colors: readonly string[], top = 0, bottom = this.height) {
    const gradient = this.context.createLinearGradient(0, top, 0, bottom)
    colors.forEach((color, index) => gradient.addColorStop(index / (colors.length - 1), color))
    return gradient
  }

  /** Stretches a picture over a box. */
  picture(picture: Picture | undefined, x: number, y: number, width: number, height: number) {
    if (picture) this.context.drawImage(picture.source, x, y, width, height)
  }

  /** Fills a box with the middle of a picture. */
  drawCenterCrop(
    picture: Picture | undefined,
    x: number,
    y: number,
    width: number,
    height: number,
    radius = 0,
  ) {
    if (!picture) return
    const scale = Math.max(width / picture.width, height / picture.height)
    const [wide, high] = [picture.width * scale, picture.height * scale]
    this.with((context) => {
      context.roundRect(x, y, width, height, radius)
      context.clip()
      this.picture(picture, x + (width - wide) / 2, y + (height - high) / 2, wide, high)
    })
  }

  /** A round picture whose square has its top left corner at (x, y). */
  drawCircleImage(
    picture: Picture | undefined,
    x: number,
    y: number,
    radius: number,
    ring?: BoxStyle['outline'],
  ) {
    if (!picture) return
    if (ring) this.disc(x + radius, y + radius, radius, 'transparent', { outline: ring })
    this.drawCenterCrop(picture, x, y, 2 * radius, 2 * radius, radius)
  }
}

export interface CardFile {
  width: number
  height: number
  type?: 'png' | 'jpeg'
  /** Pixels for each unit; by default enough to fill a phone's screen. */
  scale?: number
}

const screenPixels = 1080
/** Phones give an empty picture for a larger canvas. */
const mostPixels = 12_000_000
const longestSide = 16_000

/** Draws a card and exports it. Resolves with the local file, which the caller removes; throws on failure. */
export async function drawCard(card: CardFile, paint: (pen: Pen) => void): Promise<string> {
  const { width, height, type = 'png' } = card
  const wanted = card.scale ?? Math.ceil(Math.max(screenPixels / width, devicePixelRatio || 1))
  const scale = Math.min(wanted, Math.sqrt(mostPixels / (width * height)), longestSide / height)
  const canvas = document.createElement('canvas')
  canvas.width = Math.floor(width * scale)
  canvas.height = Math.floor(height * scale)
  try {
    const context = canvas.getContext('2d')!
    context.scale(scale, scale)
    context.imageSmoothingQuality = 'high'
    paint(new Pen(context, width, height))
    const file = await new Promise<Blob | null>((resolve) => canvas.toBlob(resolve, `image/${type}`, 1))
    if (!file) throw new Error('The card could not be exported')
    return fileAddress(file, `${Date.now()}.${type === 'png' ? 'png' : 'jpg'}`)
  } finally {
    // iOS frees a canvas late, and refuses new ones once their memory is used up.
    canvas.width = canvas.height = 0
  }
}
