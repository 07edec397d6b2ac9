import type { Pavilion } from '@/foundation/records/bookWarehouse'

/** Where a pavilion wants to find books that are brought. */
export const places = { lattice: 1, named: 2, basket: 3, whereTheyStood: 4 } as const

export interface ReturnPlace {
  /** One of `places`, or none that is known. */
  type: number
  /** The lattice that is set for it; without one, the pavilion's first. */
  latticeCode: string
  /** Of a named place. */
  name: string
  image: string
  isShare: boolean
}

/**
 * The place for shared or borrowed books. Only the lending pavilion (`isHome`) takes books back into their own
 * lattices; any other uses its first lattice instead. A lattice that a pavilion has set for returns holds for every
 * reader, also for one who has picked that pavilion: books in another lattice are lost to its keeper.
 */
export function returnPlace(pavilion: Pavilion, { isShare = false, isHome = false } = {}): ReturnPlace {
  const type = Number(isShare ? pavilion.shareBookPositionType : pavilion.returnPositionType) || 0
  const position = (isShare ? pavilion.shareBookPosition : pavilion.returnPositionLattice) ?? ''
  const image = (isShare ? pavilion.shareBookPositionImage : pavilion.returnPositionImage) ?? ''
  return {
    type: type === places.whereTheyStood && !isHome ? places.lattice : type,
    latticeCode: type === places.lattice ? position.split(',')[0]!.trim() : '',
    name: type === places.named ? position : '',
    image,
    isShare,
  }
}

interface Words {
  text: string
  strong?: boolean
}

/** What to do at the place; `done` is the button's word for it. */
export function placeInstruction(place: ReturnPlace, done: string, hasDoor: boolean): Words[] {
  const { type, name, isShare } = place
  const confirmBelow = `并点击下方【我已${done}】按钮`
  if (type === places.named)
    return [{ text: `找到${name ? `【${name}】` : '指定位置'}，将图书放好，${confirmBelow}` }]
  if (type !== places.lattice && type !== places.whereTheyStood)
    return [{ text: `找到【共享/还书篮】放入图书，${confirmBelow}` }]
  if (!hasDoor)
    return [{ text: `到达书架，将图书放入指定格子，${isShare ? confirmBelow : `确认图书已全部${done}`}` }]
  return [
    { text: '到达智能柜，点击“一键开门”按钮，将图书放入指定格子并' },
    { text: '关好柜门', strong: !isShare },
    { text: `，确认图书已全部${done}` },
  ]
}
