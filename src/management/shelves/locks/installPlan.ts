import { parseArray } from '@/foundation/format/json'
import type { BookLattice, BookShelf } from '../../common/bookShelf'
import { fullRows, lockColors } from './smartLocks'

interface SmartKey {
  smartLockId: string
  serialNumber?: string | null
}

interface Cell {
  x: number
  y: number
  width: number
  fill: string
  outline: string
  /** Only in the first cell of a lock. */
  serialNumber: string
}

interface InstallPlan {
  titles: { text: string; y: number }[]
  cells: Cell[]
  height: number
}

const planWidth = 400
const rowHeight = 50
const margin = 20
const white = '#fff'
const black = '#000'

export const readSmartKeys = (text?: string) => parseArray<SmartKey>(text) ?? []

/** The shelves one below the other, each with its highest row on top. */
export function installPlan(shelves: BookShelf[], lattices: BookLattice[], keys: SmartKey[]): InstallPlan {
  const serialNumbers = new Map(keys.map(({ smartLockId, serialNumber }) => [smartLockId, serialNumber]))
  const colorOf = lockColors()
  const plan: InstallPlan = { titles: [], cells: [], height: 0 }
  let top = 50
  for (const { shelfCode, shelfLattices } of shelves) {
    const columns = Number(shelfLattices) || 2
    const width = planWidth / columns
    const own = lattices.filter((lattice) => lattice.shelfCode === shelfCode)
    plan.titles.push({ text: `书架：（${shelfCode}）`, y: top - 10 })
    for (const [row, inRow] of fullRows(own, columns).reverse().entries())
      for (const [column, { smartLockId }] of inRow.entries()) {
        const serialNumber = String((smartLockId && serialNumbers.get(smartLockId)) ?? '')
        const lock = serialNumber ? colorOf(smartLockId!) : undefined
        plan.cells.push({
          x: column * width,
          y: top + row * rowHeight,
          width,
          fill: lock?.color ?? white,
          outline: smartLockId ? white : black,
          serialNumber: lock?.first ? serialNumber : '',
        })
      }
    plan.height = top + Math.ceil(own.length / columns) * rowHeight
    top = plan.height + 60
  }
  return plan
}

export function drawPlan(canvas: HTMLCanvasElement, plan: InstallPlan) {
  const [width, height] = [planWidth + 2 * margin, plan.height + margin]
  // Phones leave a canvas empty beyond about 16 million pixels, or 16,000 on one side.
  const scale = Math.min(3, Math.sqrt(16e6 / (width * height)), 16_000 / height)
  canvas.width = width * scale
  canvas.height = height * scale
  const pen = canvas.getContext('2d')!
  const { fontFamily } = getComputedStyle(canvas)
  pen.scale(scale, scale)
  pen.fillStyle = white
  pen.fillRect(0, 0, width, height)
  pen.translate(margin, 0)

  function write(text: string, size: number, x: number, y: number, room: number) {
    pen.font = `${size}px ${fontFamily}`
    pen.fillText(text, x, y, room)
  }

  pen.fillStyle = black
  for (const { text, y } of plan.titles) write(text, 24, 90, y, planWidth - 90)
  for (const { x, y, width, fill, outline, serialNumber } of plan.cells) {
    pen.fillStyle = fill
    pen.fillRect(x, y, width, rowHeight)
    pen.strokeStyle = outline
    pen.strokeRect(x + 0.5, y + 0.5, width - 1, rowHeight - 1)
    // White must stay legible on the light lock colours.
    pen.shadowColor = 'rgb(0 0 0 / 0.6)'
    pen.shadowBlur = 2 * scale
    pen.fillStyle = white
    write(serialNumber.slice(0, -4), 14, x + width / 4, y + 25, (width * 3) / 4)
    write(serialNumber.slice(-4), 20, x + width / 3, y + 45, (width * 2) / 3)
    pen.shadowBlur = 0
  }
}
