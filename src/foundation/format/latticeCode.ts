type Text = string | null | undefined

/** A lattice is a numbered compartment of a shelf; its code says in one of four forms where it is. */
interface ParsedLattice {
  raw: string
  shelfCode: string
  /** Empty when the shelf code has no digits. */
  shelfNo: string
  /** Counted from the bottom: a drawing of the shelf has the highest layer on top. */
  layer: number
  /** Counted from the left. */
  column: number
  side: 'L' | 'R' | ''
  format: 'side' | 'hash-v2' | 'hash' | 'legacy'
}

type Position = Pick<ParsedLattice, 'layer' | 'column' | 'side' | 'format'>

const normalizeCode = (value: Text) => String(value ?? '').trim()

/** The shelf code with which a lattice code of the usual form starts. */
export function inferShelfCode(latticeCode: Text) {
  const code = normalizeCode(latticeCode)
  return code.includes('#') ? code.split('#')[0]! : code.split('-').slice(0, 2).join('-')
}

export const extractShelfNo = (shelfCode: Text) => normalizeCode(shelfCode).match(/\d+/g)?.at(-1) ?? ''

function readPosition(text: string): Position | undefined {
  const side = /^(\d+)F?([LR])$/i.exec(text)
  if (side) {
    const letter = side[2]!.toUpperCase() as 'L' | 'R'
    return { layer: Number(side[1]), column: letter === 'L' ? 1 : 2, side: letter, format: 'side' }
  }
  const hashV2 = /^#(\d+)-(\d+)$/.exec(text)
  if (hashV2) return { layer: Number(hashV2[2]), column: Number(hashV2[1]), side: '', format: 'hash-v2' }
  const hash = /^(\d+)#-?(\d+)F$/i.exec(text)
  if (hash) return { layer: Number(hash[2]), column: Number(hash[1]), side: '', format: 'hash' }
  const legacy = /^(\d+)-(\d+)$/.exec(text)
  if (legacy) return { layer: Number(legacy[1]), column: Number(legacy[2]), side: '', format: 'legacy' }
}

export function parseLatticeCode(latticeCode: Text, givenShelfCode?: Text): ParsedLattice | undefined {
  const raw = normalizeCode(latticeCode)
  if (!raw) return
  const shelfCode = normalizeCode(givenShelfCode) || inferShelfCode(raw)
  let text = raw
  if (raw.startsWith(`${shelfCode}-`)) text = raw.slice(shelfCode.length + 1)
  else if (raw.startsWith(`${shelfCode}#`)) text = raw.slice(shelfCode.length)
  const position = readPosition(text)
  return position && { raw, shelfCode, shelfNo: extractShelfNo(shelfCode), ...position }
}

/** A lattice or shelf code without the pavilion in front of it. */
export function displayCode(value: Text) {
  const code = normalizeCode(value)
  return code.slice(code.indexOf('-') + 1)
}

/** Where on its shelf a lattice is; the whole code when it belongs to another shelf. */
export function displayLatticeCode(latticeCode: Text, shelfCode: Text) {
  const code = normalizeCode(latticeCode)
  const shelf = normalizeCode(shelfCode)
  return shelf && code.startsWith(`${shelf}-`) ? code.slice(shelf.length + 1) : code
}

/** Grouping key shared by all lattices in one shelf row. */
export function getLatticeGroupKey(latticeCode: Text, shelfCode?: Text) {
  const lattice = parseLatticeCode(latticeCode, shelfCode)
  return lattice ? `${lattice.shelfCode}-${lattice.layer}` : normalizeCode(latticeCode)
}

export const hasSmartLock = (lattice: { smartLockId?: Text } | null | undefined) =>
  normalizeCode(lattice?.smartLockId) !== ''
